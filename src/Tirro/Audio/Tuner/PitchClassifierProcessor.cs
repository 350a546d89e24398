using global::Cairnel;

namespace Modules.Audio.Tuner;

/// <summary>Hears the microphone and says what sounds.</summary>
public class PitchClassifierProcessor : AudioProcessor
{
    /// <summary>Samples from one analysis to the next.</summary>
    public int HopSize { get; init; } = 512;

    protected override nint NativeConstructor() => EntryPoints.PitchClassifier_Construct(HopSize);
}
