/*
 * Checks the progress card, today's song suggestions and the task tiles. The progress card and the
 * songs are built on a canvas of their own and rendered with a minimal Context, while the tiles
 * are measured on the home page. ShowSongs builds a fresh card on each call, so two calls on one
 * day show whether the choice is stable, and moving Host.Time.Start forward between calls shows
 * whether it changes with the day. The chords of the suggested songs are looked up in the music
 * service, which is why those tests wait for the activity data first.
 */
using Modules.Content.Music;
using Modules.Init;
using Tirro.Home;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;

namespace Learning.Tests;

public sealed class HomeWidgetTests : ApplicationTest
{
    /// <summary>
    /// The card counts up from the level it showed before instead of jumping to the new one.
    /// Rendering again in the middle of that must not skip the animation.
    /// </summary>
    [Fact]
    public void RingsCountUpFromTheLevelShownLast()
    {
        Open("settings/");
        // The levels are worked out from this data, so the card is built only after it has loaded.
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null);
        Host.Step();
        var card = ProgressionWidgetRenderer.Build();
        Host.Stage.Scenes.Load("Widget", new SceneObject("Widget") { new Canvas(), card });
        Render();
        Assert.Equal("LEVEL 1", LevelOfSongs());

        // The points raise the level in the model, but the label keeps showing level 1 through two
        // more renderings. Only after many frames does it reach the level from the model.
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

        // Levels gained on another computer play no sounds.
        Progression.ProgressionData.CursorCategoryLevelData()
            .Swap(static levels => levels with { SongsXp = 1_000_000 });
        Host.Step(2);
        Render();
        var level = Progression.ProgressionData.Value.CategoryLevelData.UnclaimedSongsLevel;
        Assert.True(level > 100);
        // After a large jump the count starts three levels below the goal. If the new level were
        // 120, the label would begin at 117 instead of running through all the levels since the
        // last one.
        Assert.Equal($"LEVEL {level - 3}", LevelOfSongs());
        Host.Step(600);
        Assert.Equal($"LEVEL {level}", LevelOfSongs());

        void Render() => card.Get<ContentItemRenderer>()?.Render(JsonNode.Object(), new Context());

        // Gives null when a part of the card is missing, so that the comparison fails with a
        // readable message instead of an exception.
        string? LevelOfSongs() => card.Find("Meters/Songs/Level")?.Get<TextLabel>()?.Text;
    }

    /// <summary>
    /// Simulates a week in which the learner plays one suggestion a day. The songs must differ from
    /// day to day, stay the same within a day and use only chords that the completed modules teach.
    /// </summary>
    [Fact]
    public void SuggestsOtherPlayableSongsEachDayAndKeepsThemAllDay()
    {
        Cloud.Web.Interceptor = null;
        Host.Time.Start = new(2026, 3, 2, 10, 0, 0, TimeSpan.Zero);
        Open("home/", static learner => learner with
        {
            ContentVisits = Enumerable.Range(1, 3).Select(static i => $"module_1_{i}")
                .Concat(["module_2_4", "module_2_5"])
                .Aggregate(learner.ContentVisits, static (visits, module) => visits.WithCollectionCompleted(module)),
        });
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        var music = ServiceManager.DependOn<IMusicContentService>(typeof(HomeWidgetTests)).Value;
        List<string[]> week = [];
        for (var day = 0; day < 7; day++)
        {
            // Moving the start of the clock shifts the host's current time by a day without
            // stepping through its frames.
            Host.Time.Start += TimeSpan.FromDays(1);
            Host.Step();
            week.Add(ShowSongs());
            Assert.Equal(3, week[^1].Distinct().Count());
            // Playing and rating a song could influence the choice, so the same day is shown again
            // afterwards. The arrays are compared with their order.
            PlayWell(week[^1][0]);
            Assert.Equal(week[^1], ShowSongs());
        }

        // The titles are sorted before joining, so that the same three songs in another order
        // count as the same day. At least five of the seven days must differ.
        Assert.True(week.DistinctBy(static day => string.Join(',', day.Order())).Count() > 4);
        string[] knownChords = ["Am", "C", "C7", "F", "G7"];
        var shown = week.SelectMany(static day => day).ToHashSet();
        Assert.True(shown.Count > 6);
        // Assert.Subset takes the allowed set first. A song fails as soon as it needs one chord
        // outside it.
        Assert.All(music.SongCatalog!.Songs.Where(song => shown.Contains(song.Title)),
            song => Assert.Subset(knownChords.ToHashSet(), music.MusicAttributesForSong(song).Chords.ToHashSet()));

        // Titles are what the card shows, but the model works with ids, so the first song with
        // this title is looked up. The frame at the end lets the changes take effect before the
        // card is built again.
        void PlayWell(string title)
        {
            var id = music.SongCatalog!.Songs.First(song => song.Title == title).Id;
            CoreModelLocator.CoreModel.CursorMySongs().Swap(learner => learner.PushRecentlyPlayed(id));
            Progression.SetSongSelfAssessment(new() { songId = id, starAmount = 3 });
            Host.Step();
        }
    }

    [Theory]
    [InlineData(412, 892)]
    [InlineData(1366, 768)]
    public void ANewLearnerSeesOtherEasySongsEachDay(int width, int height)
    {
        // The window size decides how many songs fit, so it is set before the page is built.
        Host.Resize(width, height);
        Cloud.Web.Interceptor = null;
        Open("home/");
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        var music = ServiceManager.DependOn<IMusicContentService>(typeof(HomeWidgetTests)).Value;
        HashSet<string> knownChords = ["C", "Am"];
        var yesterday = ShowSongs();
        // At least two of the first three songs must be new each day. After A, B, C the list A, D,
        // E passes, while A, B, D fails.
        for (var day = 0; day < 5; day++)
        {
            Host.Time.Start += TimeSpan.FromDays(1);
            Host.Step();
            var today = ShowSongs();
            // All that are easy enough may fit into a wide window. Then others come first.
            Assert.True(today.Take(3).Except(yesterday.Take(3)).Count() > 1, string.Join(", ", today));
            Assert.All(music.SongCatalog!.Songs.Where(song => today.Contains(song.Title)),
                song => Assert.Subset(knownChords, music.MusicAttributesForSong(song).Chords.ToHashSet()));
            yesterday = today;
        }
    }

    [Fact]
    public void SuggestsMoreThanTheFirstSongsToAnExperiencedLearner()
    {
        Cloud.Web.Interceptor = null;
        Open("home/");
        // Set while the application is running, before the first card is built, so that each day's
        // choice is made for an experienced learner.
        UserProps.SetUserProperty("user_skill_level", "I can play most songs");
        HashSet<string> shown = [];
        for (var day = 0; day < 7; day++)
        {
            Host.Time.Start += TimeSpan.FromDays(1);
            Host.Step();
            shown.UnionWith(ShowSongs());
        }

        // The set collects titles over seven days. If the same songs came back each day, it would
        // stop growing after the first.
        Assert.True(shown.Count > 9, string.Join(", ", shown));
    }

    /// <summary>
    /// Skipping to module 9 alone says nothing about the modules before it, so today's songs stay.
    /// Once those are marked as known, the choice is made again on the same day and shares no song
    /// with the earlier one.
    /// </summary>
    [Fact]
    public void TodaysSongsChangeOnceTheLearnerKnowsTheModulesThatTheySkipped()
    {
        Cloud.Web.Interceptor = null;
        Open("home/");
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        var visits = CoreModelLocator.CoreModel.CursorContentVisits();
        var songs = ShowSongs();
        visits.Swap(static all => all.WithSkip("standard", 9));
        Host.Step();
        Assert.Equal(songs, ShowSongs());
        visits.Swap(static all => all.WithKnown("standard", 9));
        Host.Step();
        Assert.Empty(songs.Intersect(ShowSongs()));
    }

    [Theory]
    [InlineData(412, 892)]
    [InlineData(900, 600)]
    public void TaskTilesAreNeverHigherThanWide(int width, int height)
    {
        Host.Resize(width, height);
        Open("home/");
        Host.WaitFor("Tasks");
        Host.Step(5);
        var tile = (Host.Find("Tasks").Children[0].Find("Tile") ?? throw new InvalidOperationException()).Rect;
        // The lower bound catches a tile that has collapsed, and the extra 0.1 allows for rounding
        // in the layout.
        Assert.InRange(tile.Height, 40, tile.Width + 0.1f);
    }

    /// <summary>Returns the titles of today's songs.</summary>
    private string[] ShowSongs()
    {
        // A new card is built for each call and loaded under the same scene name. The songs appear
        // some frames after rendering, hence the wait.
        var card = TodaysSongs.Build();
        Host.Stage.Scenes.Load("Widget", new SceneObject("Widget") { new Canvas(), card });
        card.Get<TodaysSongs>()?.Render(JsonNode.Object(), new Context());
        Host.StepUntil(() => card.GetBelow<SmallSongCardRenderer>() is not null);
        // Takes the name of the object that holds the first label, not the label's text. The order
        // of the cards is kept, which callers rely on when they compare days.
        return [.. card.GetAllBelow<SmallSongCardRenderer>().Select(
            static song => song.Object.GetAllBelow<TextLabel>()[0].Object.Parent!.Name)];
    }

    /// <summary>
    /// Offers only what the widgets need in order to render. A widget that asked for assets would
    /// fail the test with an exception.
    /// </summary>
    private sealed class Context : IContentRenderingContext
    {
        public Orvo.Remoting.Storage.IAssetProvider Assets => throw new NotSupportedException();

        public bool Animated { get; set; }
    }
}
