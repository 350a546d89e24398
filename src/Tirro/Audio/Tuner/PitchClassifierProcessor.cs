using global::Cairnel;

namespace Modules.Audio.Tuner;

/// Hears the microphone and says what sounds.
public class PitchClassifierProcessor : AudioProcessor
{
    /// Samples from one analysis to the next.
    public int HopSize { get; init; } = 512;

    protected override nint NativeConstructor() => EntryPoints.PitchClassifier_Construct(HopSize);
}
