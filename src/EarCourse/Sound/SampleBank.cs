namespace Tirro.EarTraining;

/// <summary>A sampler whose recording contains each kind of sound at each pitch, one after another, all with the same
/// length.</summary>
internal sealed class SampleBank(string name) : SliceSampler(name)
{
    /// <summary>The kinds of sound, in the order of the recording.</summary>
    public string[] Features { get; init; } = ["default"];

    /// <summary>The lowest pitch, as a MIDI note.</summary>
    public int StartingRoot { get; init; } = 40;

    /// <summary>The semitones from one pitch to the next.</summary>
    public int StepSize { get; init; } = 1;

    /// <summary>The number of pitches per kind.</summary>
    public int NumSteps { get; init; } = 1;

    /// <summary>The number of slices per pitch.</summary>
    public int Subdivide { get; init; } = 1;

    /// <summary>The names of the slices contain the pitch modulo this value; 0 for the whole pitch.</summary>
    public int Modulo { get; init; } = 128;

    public void GenerateSlices()
    {
        var pitchLength = GetPartLength(NumSteps * Features.Length);
        string[] keys =
        [
            .. from feature in Features
               from step in Enumerable.Range(0, NumSteps)
               let pitch = StartingRoot + step * StepSize
               select $"{feature}_{(Modulo == 0 ? pitch : pitch % Modulo)}",
        ];
        SlicesLayout =
        [
            .. from key in keys.Index()
               from part in Enumerable.Range(0, Subdivide)
               select new Slice(
                   Subdivide < 2 ? key.Item : $"{key.Item}_{part}", pitchLength * part / Subdivide
                       + pitchLength * key.Index,
                   pitchLength / Subdivide),
        ];
    }
}
