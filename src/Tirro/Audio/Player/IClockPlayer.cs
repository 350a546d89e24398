using Modules.Content.Music;
using Orvo.Music;

namespace Modules.Audio.Player;

/// <summary>Converts seconds of a song to measures, or measures to seconds.</summary>
public delegate float UnitConverterDelegate(float value);

/// <summary>A player that creates its sound from the bars of a song, and plays no recording.</summary>
public interface IClockPlayer
{
    /// <summary>Sets the song.</summary>
    /// <param name="duration">The number of bars, with those of the count-in.</param>
    /// <param name="clock">The second at which each bar starts, and the end of the last.</param>
    /// <param name="countingStartIndex">The index of the bar in which the count-in starts.</param>
    /// <param name="songStartIndex">The index of the bar in which the song itself starts.</param>
    /// <param name="timeMargin">The player's time in seconds at which the clock starts.</param>
    /// <param name="timeScale">The speed relative to the song's tempo.</param>
    void InitClock(
        float duration, TimeSignature timeSignature, SongStructure songStructure, IReadOnlyList<float> clock,
        int countingStartIndex, int songStartIndex, UnitConverterDelegate measuresToSecondsConverter,
        UnitConverterDelegate secondsToMeasuresConverter, float timeMargin, float timeScale);

    /// <summary>Changes the version, the margin in seconds, and the speed.</summary>
    void UpdateStream(SongStreamVersion streamVersion, float margin, float scale);
}
