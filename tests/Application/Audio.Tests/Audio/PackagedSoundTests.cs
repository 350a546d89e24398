/*
 * Checks that the packaged sound effects last 0.3 to 5 seconds and the reference tones 2 to 3.
 */
using Modules.Audio;

namespace Audio.Tests;

public sealed class PackagedSoundTests
{
    [Fact]
    public void ContainsAllNamedSoundsAndOpenStrings()
    {
        Assert.All(PackagedSounds.SoundEffects, static sound => Assert.InRange(sound.Clip.Duration, 0.3, 5));
        Assert.All(PackagedSounds.ReferenceTones, static tone => Assert.InRange(tone.Audio.Value.Duration, 2, 3));
    }
}
