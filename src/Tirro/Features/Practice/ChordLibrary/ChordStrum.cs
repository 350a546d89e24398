using Modules.Audio;
using Orvo.Music.Instrument;

namespace Tirro.Practice;

/// <summary>Lets a chord sound as the diagram has it, string after string, in any tuning.</summary>
public sealed class ChordStrum : Behaviour
{
    private const double BetweenStrings = 0.04;
    private const float Volume = 0.5f;

    private readonly List<SoundSource> _strings = [];

    public void Play(IFretboardFingering table, string chord)
    {
        // The first string of the tables is the last one that a hand on its way down meets.
        for (var i = 0; i < table.StringCount; i++)
            Pluck(i, table, table.FretOnStringForChord(chord, i), (table.StringCount - 1 - i) * BetweenStrings);
    }

    private void Pluck(int index, IFretboardFingering table, int fret, double delay)
    {
        while (_strings.Count <= index)
        {
            _strings.Add(new() { Volume = Volume });
            Object.Add(_strings[^1]);
        }

        var source = _strings[index];
        source.Stop();
        if (fret < 0)
            return;
        source.Clip = PackagedSounds.Get($"tones/{table.PitchForFretOnString(index, 0)}");
        source.Pitch = MathF.Pow(2, fret / 12f);
        source.PlayAfterOthers(delay);
    }
}
