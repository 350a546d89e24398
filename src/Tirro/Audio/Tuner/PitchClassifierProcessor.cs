using global::Cairnel;

namespace Modules.Audio.Tuner;

/// <summary>Detects the pitch of the microphone's sound.</summary>
public class PitchClassifierProcessor : AudioProcessor
{
    /// <summary>The number of samples between two analyses.</summary>
    public int HopSize { get; init; } = 512;

    protected override nint NativeConstructor() => EntryPoints.PitchClassifier_Construct(HopSize);
}
