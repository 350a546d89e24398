/*
 * Maps a readable name to a generator that synthesises its sound only when it is called with a
 * seed. The seed drives the random choices, so a name and a seed together reproduce the same
 * samples.
 */
namespace Support.Sounds;

/// <summary>Ten seconds each of sounds around a player that must not be taken for a string.</summary>
internal static class PitchlessSounds
{
    /// <summary>
    /// Each entry must come to ten seconds in all: the hum that begins has 2 seconds of silence and
    /// 8 of hum.
    /// </summary>
    public static readonly Dictionary<string, Func<int, float[]>> Sounds = new()
    {
        ["white noise"] = seed => Noise.White(10, 0.03, seed),
        ["pink noise"] = seed => Noise.Pink(10, 0.03, seed),
        ["quiet room"] = seed => Noise.Pink(10, 0.0007, seed),
        ["claps"] = seed => Noise.Claps(10, 0.03, seed),
        ["hum, 50 Hz"] = seed => Noise.Hum(10, 0.02, 50, seed),
        ["hum, 60 Hz"] = seed => Noise.Hum(10, 0.02, 60, seed),
        ["hum and noise"] = seed => Noise.Hum(10, 0.01, 50, seed).MixedWith(Noise.Pink(10, 0.002, seed)),
        ["hum that begins"] = seed => Sound.Silence(2).FollowedBy(Noise.Hum(8, 0.02, 50, seed)),
        ["low voice"] = seed => Speech.Talk(10, 0.05, 110, seed),
        ["high voice"] = seed => Speech.Talk(10, 0.05, 210, seed),
        ["child in a room"] = seed => RoomReverb.Apply(Speech.Talk(10, 0.05, 300, seed)),
    };
}
