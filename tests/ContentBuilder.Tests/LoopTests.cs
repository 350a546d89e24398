using ContentBuilder.Documents;
using ContentBuilder.Playing;
using ContentBuilder.Songs;

namespace ContentBuilder.Tests;

public sealed class LoopTests
{
    private static readonly LoopBook Book = new(Written.Folder);

    public static TheoryData<string> Loops => [.. Book.Recordings.Select(static loop => loop.Path)];

    /// <summary>Where it starts again, the sound goes on as smoothly as it does everywhere. As with songs, nothing is
    /// left to be cut off on the way to the ear.</summary>
    [Theory, MemberData(nameof(Loops))]
    public void NobodyHearsWhereALoopStartsAgainAndItsWavesHaveRoom(string path)
    {
        var channels = Rendered.Recording(path);
        Assert.Equal(2, channels.Length);
        Assert.All(channels, Rendered.GoesRoundSmoothly);
        Assert.InRange(Figures.Peak(channels), -8, -1);
    }
}
