#pragma once

namespace mv {

// What time of day it is in the scene, and its weather. It draws nothing: the main screen shows both.
class ClimateSystem {
public:
    static constexpr int CLEAR = 0, RAINING = 1, SNOWING = 2, CLOUDY = 3;

    bool isNight() const { return night_; }
    void setNight(bool night) { night_ = night; }
    int weather() const { return weather_; }
    void setWeather(int type) { weather_ = type; }

private:
    bool night_ = false;
    int weather_ = CLEAR;
};

}  // namespace mv
