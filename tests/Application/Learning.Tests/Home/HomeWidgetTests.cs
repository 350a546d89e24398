using Tirro.Browser;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Rewards;

namespace Learning.Tests;

public sealed class HomeWidgetTests : ApplicationTest
{
    [Fact]
    public void Rings_count_up_from_what_was_seen_last()
    {
        Open("settings/");
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null);
        Host.Step();
        var card = ProgressionWidgetRenderer.Build();
        Host.Stage.Scenes.Load("Widget", new SceneObject("Widget") { new Canvas(), card });
        Render();
        Assert.Equal("LEVEL 1", LevelOfSongs());

        Progression.ProgressionData.CursorCategoryLevelData().Swap(static levels => levels with { SongsXp = 100 });
        Host.Step(2);
        Render();
        Assert.Equal("LEVEL 1", LevelOfSongs());
        Host.Step(5);
        Render();
        Assert.Equal("LEVEL 1", LevelOfSongs());
        Host.Step(600);
        Assert.Equal(
            $"LEVEL {Progression.ProgressionData.Value.CategoryLevelData.UnclaimedSongsLevel}", LevelOfSongs());

        // Years from another computer are not heard one by one.
        Progression.ProgressionData.CursorCategoryLevelData()
            .Swap(static levels => levels with { SongsXp = 1_000_000 });
        Host.Step(2);
        Render();
        var reached = Progression.ProgressionData.Value.CategoryLevelData.UnclaimedSongsLevel;
        Assert.True(reached > 100);
        Assert.Equal($"LEVEL {reached - 3}", LevelOfSongs());
        Host.Step(600);
        Assert.Equal($"LEVEL {reached}", LevelOfSongs());

        void Render() => card.Get<ContentItemRenderer>()?.Render(JsonNode.Object(), new Context());

        string? LevelOfSongs() => card.Find("Meters/Songs/Level")?.Get<TextLabel>()?.Text;
    }

    [Fact]
    public void The_songs_of_a_day_stay_the_same()
    {
        Open("home/");
        string[] ShowSongs()
        {
            var card = TodaysSongs.Build();
            Host.Stage.Scenes.Load("Widget", new SceneObject("Widget") { new Canvas(), card });
            card.Get<TodaysSongs>()?.Render(JsonNode.Object(), new Context());
            Host.StepUntil(() => card.GetBelow<SmallSongCardRenderer>() is not null);
            return [.. card.GetAllBelow<SmallSongCardRenderer>().Select(
                static song => song.Object.GetAllBelow<TextLabel>()[0].Text)];
        }

        var songs = ShowSongs();
        Assert.Equal(3, songs.Distinct().Count());
        Assert.Equal(songs, ShowSongs());
    }

    [Theory]
    [InlineData(412, 892)]
    [InlineData(900, 600)]
    public void The_tasks_of_a_day_are_never_higher_than_wide(int width, int height)
    {
        Host.Resize(width, height);
        Open("home/");
        Host.WaitFor("Tasks");
        Host.Step(5);
        var tile = (Host.Find("Tasks").Children[0].Find("Tile") ?? throw new InvalidOperationException()).Rect;
        Assert.InRange(tile.Height, 40, tile.Width + 0.1f);
    }

    private sealed class Context : IContentRenderingContext
    {
        public Orvo.Remoting.Storage.IAssetProvider Assets => throw new NotSupportedException();

        public bool Animated { get; set; }
    }
}
