using Modules.Content.Music;
using Orvo.Music;

namespace Modules.Audio.Player;

/// <summary>Converts seconds of a song to measures, or measures to seconds.</summary>
public delegate float UnitConverterDelegate(float value);

/// <summary>A player that creates its sound from the bars of a song.</summary>
public interface IClockPlayer
{
    void InitClock(
        float duration, TimeSignature timeSignature, SongStructure songStructure, IReadOnlyList<float> clock,
        int countingStartIndex, int songStartIndex, UnitConverterDelegate measuresToSecondsConverter,
        UnitConverterDelegate secondsToMeasuresConverter, float timeMargin, float timeScale);

    void UpdateStream(SongStreamVersion streamVersion, float margin, float scale);
}
