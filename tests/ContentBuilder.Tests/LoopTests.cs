using ContentBuilder.Documents;
using ContentBuilder.Playing;

namespace ContentBuilder.Tests;

public sealed class LoopTests
{
    private static readonly LoopBook Book = new(TestContent.Folder);

    public static TheoryData<string> Loops => [.. Book.Recordings.Select(static loop => loop.Path)];

    /// <summary>The transition from the end to the beginning is as smooth as the rest, and the sound has
    /// headroom.</summary>
    [Theory, MemberData(nameof(Loops))]
    public void LoopsRepeatSmoothlyAndHaveHeadroom(string path)
    {
        var channels = Rendered.Recording(path);
        Assert.Equal(2, channels.Length);
        Assert.All(channels, Rendered.AssertLoopsSmoothly);
        Assert.InRange(Figures.Peak(channels), -8, -1);
    }
}
