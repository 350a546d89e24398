using Support.Sounds;

namespace Support.Measures;

/// <summary>Measures how well one kind of string is detected in certain surroundings, over many plucks.</summary>
internal sealed class TuningAccuracy
{
    /// <summary>The open strings of all four tunings, as MIDI notes.</summary>
    public static readonly int[] OpenStrings = [50, 55, 59, 60, 62, 64, 66, 67, 69, 71];

    public static readonly Dictionary<string, Func<Pluck, float[]>> StringKinds = new()
    {
        ["nail"] = WaveguideString.Play,
        ["partials"] = AdditiveString.Play,
        ["thump"] = pluck => AdditiveString.Play(pluck with { Thump = 0.3, Ring = 2.5 }),
        ["weak base"] = pluck =>
            AdditiveString.Play(pluck with { Fundamental = 0.05, Position = 0.13, Stiffness = 8e-5 }),
        ["no base"] = pluck => AdditiveString.Play(pluck with { Fundamental = 0, Position = 0.3 }),
        ["at middle"] = pluck => AdditiveString.Play(pluck with { Position = 0.48, Ring = 2.5 }),
    };

    /// <summary>Functions that return a plucked string as it reaches the microphone, and the noise beside it.</summary>
    public static readonly Dictionary<string, Func<float[], int, (float[] Pluck, float[] Background)>> Surroundings =
        new()
        {
            ["clean"] = (pluck, seed) => (pluck.WithStruckLevel(0.1), Noise.White(2.5, 1e-5, seed)),
            ["soft"] = (pluck, seed) => (pluck.WithStruckLevel(0.008), Noise.Pink(2.5, 2e-4, seed)),
            ["room"] = (pluck, seed) => (RoomReverb.Apply(pluck.WithStruckLevel(0.05)), Noise.Pink(2.5, 0.005, seed)),
            ["hiss"] = (pluck, seed) => (RoomReverb.Apply(pluck.WithStruckLevel(0.05)), Noise.White(2.5, 0.005, seed)),
        };

    private readonly TuningMeasurement[] _measurements;
    private readonly double[] _errors;

    public TuningAccuracy(string kind, string surroundings, IEnumerable<double> notes)
    {
        _measurements = notes.AsParallel().AsOrdered().WithDegreeOfParallelism(4).Select((note, seed) =>
        {
            var (pluck, background) = Surroundings[surroundings](
                StringKinds[kind](new Pluck { Note = note, Seed = seed }), seed);
            return new TuningMeasurement(note, pluck, background);
        }).ToArray();
        _errors = [.. _measurements.SelectMany(trial => trial.Errors).Select(Math.Abs).Order()];
    }

    /// <summary>The median error of all readings, in cents.</summary>
    public double MedianError => _errors[_errors.Length / 2];

    /// <summary>The error that 95 % of the readings stay below, in cents.</summary>
    public double Error95 => _errors[_errors.Length * 95 / 100];

    /// <summary>The number of readings that are off by more than half a semitone.</summary>
    public int WrongNoteCount => _errors.Count(error => error > 50);

    public double MedianFirstSeconds =>
        _measurements.Select(trial => trial.FirstReadingSeconds).Order().ElementAt(_measurements.Length / 2);
    public double MaxFirstSeconds => _measurements.Max(trial => trial.FirstReadingSeconds);
    public double AverageShownShare => _measurements.Average(trial => trial.ShownShare);
    public double MinShownShare => _measurements.Min(trial => trial.ShownShare);
    public double MinEarlyEnergyShare => _measurements.Min(trial => trial.MinEarlyEnergyShare);
}
