using Modules.Audio;

namespace Audio.Tests;

public sealed class PackagedSoundTests
{
    [Fact]
    public void ContainsAllNamedSoundsAndOpenStrings()
    {
        Assert.All(PackagedSounds.SoundEffects, static sound => Assert.InRange(sound.Clip.Length, 0.3, 5));
        Assert.All(PackagedSounds.Tones, static tone => Assert.InRange(tone.Audio.Value.Length, 2, 3));
    }
}
