using ContentBuilder.Documents;
using ContentBuilder.Songs;

namespace ContentBuilder.Tests;

public sealed class LoopTests
{
    private static readonly LoopBook Book = new(Path.Combine(AppContext.BaseDirectory, "content"));

    public static TheoryData<string> Loops => [.. Book.Recordings.Select(static loop => loop.Path)];

    /// Where it starts again, the sound goes on as smoothly as it does everywhere.
    [Theory, MemberData(nameof(Loops))]
    public void Nobody_hears_where_a_loop_starts_again(string path)
    {
        var clip = SoundClip.Decode(Book.Recordings.Single(loop => loop.Path == path).Make());
        Assert.Equal(2, clip.Channels);
        var around = new float[2 * 40];
        clip.Read(around, clip.Frames - 20);
        double[] bends = [.. Enumerable.Range(1, 38).Select(i => (double)Bend(around, i))];
        Assert.InRange(bends[18..20].Max(), 0, 0.01 + 1.5 * bends[..15].Concat(bends[24..]).Max());

        static float Bend(float[] sound, int i) => Math.Abs(sound[2 * i - 2] - 2 * sound[2 * i] + sound[2 * i + 2]);
    }
}
