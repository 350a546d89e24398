/*
 * Drives the home page, the practice page and the pages they link to as a learner would, and
 * checks the labels, the scene objects or the model afterwards. Most tests hand Open a function
 * that turns the starting model into the one they need, then alternate between waiting for an
 * object, acting on it and stepping some frames so that the page can react. Configuration and
 * request interception have to be in place before Open, because the page loads with them. The
 * helpers read the shared CoreModelLocator.CoreModel, so changes made through it reach the page
 * that is already open.
 */
using Orvo.Core.Immutable;
using Tirro.Accounts;
using Tirro.Home;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;

namespace Learning.Tests;

public sealed class HomePageTests : ApplicationTest
{
    /// <summary>
    /// Fetched from the locator on each access, so that it refers to the model in use at that
    /// moment.
    /// </summary>
    private static IMutableObservable<MySongData> MySongs => CoreModelLocator.CoreModel.CursorMySongs();

    private static PracticeSession PracticeSession =>
        CoreModelLocator.CoreModel.Value.PracticeSessionData.CurrentPracticeSession;

    /// <summary>
    /// Titles from top to bottom. Sorting by the upper edge makes the result independent of the
    /// order of the cards in the object tree. The title is taken from the first label below a card,
    /// so a card without labels would throw.
    /// </summary>
    private string[] ShownSongs =>
    [
        .. Host.Find("List").GetAllBelow<SongCardRenderer>()
            .OrderByDescending(static card => card.Rect.OffsetMax.Y)
            .Select(static card => card.Object.GetAllBelow<TextLabel>()[0].Text),
    ];

    /// <summary>
    /// Writes into the live model and replaces an entry that the song already has. The day only
    /// sets the order: a song added with day 2 is listed above one with day 1.
    /// </summary>
    private static void AddFavourite(string song, int day) => MySongs.CursorFavourites().Cursor(song).Swap(
        _ => new Ref<DateTime>(new(2026, 1, day)));

    /// <summary>
    /// A normalised position of zero is the lower end of the list, where Content.Position.Y is
    /// large. The two frames let the page respond before the caller looks at it.
    /// </summary>
    private void ScrollToEnd()
    {
        Host.Find("List").GetOrAdd<ScrollView>().NormalisedPosition = Vector2.Zero;
        Host.Step(2);
    }

    [Fact]
    public void CelebratesAModuleFinishedBeforeTheRestartAndOffersTheNext()
    {
        // Only the single lessons are recorded as completed, not the module itself, so the page
        // has to conclude by itself that the module is finished.
        Open("home/", static model => model with
        {
            ContentVisits = FirstModule.Lessons.Aggregate(
                model.ContentVisits,
                static (visits, lesson) => visits.WithCollectionLessonCompleted(FirstModule.Name, lesson)),
        });
        Host.WaitFor("Module completed");
        Assert.Contains(
            Host.Find("Home continue").GetAllBelow<TextLabel>(), static label => label.Text == "Meet A minor");
    }

    /// <summary>
    /// The offer depends on the learner's place and on what is completed there. Place 4 with one
    /// lesson done gives "Continue", and place 17 with nothing done gives "Begin". Once 17, 18 and
    /// 19 are completed, the offer turns back to 16, which is still open.
    /// </summary>
    [Fact]
    public void OffersTheModuleTheLearnerIsWorkingOn()
    {
        Open("home/", static model => model with
        {
            ContentVisits = model.ContentVisits.WithPlace("standard", 4)
                .WithCollectionLessonCompleted("lesson/4-1?collection=module_2_4&lesson_number=1&module_number=4"),
        });
        Host.WaitFor("Home continue");
        Assert.True(IsOffered("Continue Module 4"));
        // The model changes while the page is open, so this also checks that the card follows the
        // model without being opened again.
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits => visits.WithPlace("standard", 17));
        Host.Step(5);
        Assert.True(IsOffered("Begin Module 17"));
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits => Enumerable.Range(17, 3).Aggregate(
            visits, static (all, module) => all.WithCollectionCompleted($"module_4_{module}")));
        Host.Step(5);
        Assert.True(IsOffered("Begin Module 16"));

        // Compares whole labels, so that "Begin Module 1" would not pass for "Begin Module 17".
        bool IsOffered(string module) =>
            Host.Find("Home continue").GetAllBelow<TextLabel>().Any(label => label.Text == module);
    }

    /// <summary>A beginner may have skipped modules only to look at a later one. Who is experienced only looks at an
    /// earlier one.</summary>
    [Theory]
    [InlineData("I'm new to ukulele", "Continue Module 4", 3)]
    [InlineData("I'm an advanced player", "Begin Module 16", 15)]
    public void ALessonInASkippedModuleLeadsABeginnerBackThere(string skill, string offer, int knownModules)
    {
        // Modules 1 to 3 are completed and the skip leads to 16, which leaves 4 to 15 as the gap.
        // A lesson in module 4 then takes the beginner back to 4 with modules 1 to 3 known, while
        // the advanced player stays at 16 with 1 to 15 known.
        Open("home/", model => model with
        {
            ContentVisits = model.ContentVisits.WithCollectionCompleted("module_1_1")
                .WithCollectionCompleted("module_1_2").WithCollectionCompleted("module_1_3").WithSkip("standard", 16),
            ProfileData = model.ProfileData with
            {
                UserProps = model.ProfileData.UserProps.Assoc("user_skill_level", skill),
            },
        });
        RouterSingleton.PushUrl("learn/module_2_4.json?day=4&collection=module_2_4");
        Host.WaitFor("LearnCard");
        Host.Step(60);
        Host.Click("LearnCard");
        Host.Step(60);
        // The lesson is identified by the URL that the click opened, so this has to happen before
        // the route changes to home.
        Progression.Complete(RouterSingleton.CurrentUrl);
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        Assert.Contains(Host.Find("Home continue").GetAllBelow<TextLabel>(), label => label.Text == offer);
        Assert.Equal(Enumerable.Range(1, knownModules), ActivityDataManager.Instance!.LearnedModules.Order());
        // Checking the count first also rules out that Tasks is null, which the next line relies
        // on.
        Assert.Equal((false, 4), (PracticeSession.Locked, PracticeSession.Tasks?.Count));
        // The unlocking module is stored as text and has to be parsed. No task may come from a
        // module beyond the known ones, for example from module 4 for the beginner.
        Assert.All(PracticeSession.Tasks!, task => Assert.InRange(int.Parse(task.unlockedAt), 1, knownModules));
    }

    /// <summary>
    /// Here a click on the title of Module 2 opens the module directly. In
    /// ExperiencedLearnersAreLedToThePath the same click by a learner who hasn't completed it leads
    /// to the question whether to skip.
    /// </summary>
    [Fact]
    public void AModuleThatWasCompletedAsACourseIsNotLocked()
    {
        Open("home/", model => model with
        {
            ContentVisits = Enumerable.Range(1, 6).Aggregate(
                model.ContentVisits.WithContentVisitState("learn/module_1_2.json", ContentState.Visited)
                    .WithCollectionCompleted("module_1_2"),
                static (visits, lesson) => visits.WithCollectionLessonCompleted("module_1_2", lesson)),
            ProfileData = model.ProfileData with
            {
                UserProps = model.ProfileData.UserProps.Assoc("user_skill_level", "I'm an advanced player"),
            },
        });
        RouterSingleton.PushUrl("learn/?whole_path=true");
        // This label shows that the path does offer skipping to this learner, so the direct
        // opening below isn't explained by a path without locks.
        Host.WaitFor("Skip to here");
        Host.Step(60);
        Host.Click("Two chords, one song");
        Host.Step(60);
        Assert.StartsWith("learn/module_1_2", RouterSingleton.CurrentUrl);
    }

    /// <summary>A course contains lessons of the path.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("lesson/9-1?collection=module_3_9&lesson_number=1")]
    public void ExperiencedLearnersAreLedToThePath(string lessonOfCourse)
    {
        // The second row completes a lesson of module 9 by way of its course. That must not count
        // as having a place on the path, so the learner is still offered to find one.
        Open("home/", model => model with
        {
            ContentVisits = model.ContentVisits.WithCollectionLessonCompleted(lessonOfCourse),
            ProfileData = model.ProfileData with
            {
                UserProps = model.ProfileData.UserProps.Assoc("user_skill_level", "I'm an advanced player"),
            },
        });
        Host.WaitFor("Home continue");
        Host.Click("Find your place on the path");
        Host.WaitFor("Skip to here");
        Host.Step(60);
        Host.Click("Two chords, one song");
        // The question appears because Module 2 is neither completed nor reached yet.
        Host.WaitFor("Yes, skip to Module 2");
    }

    /// <summary>
    /// The list is a snapshot: removing a favourite changes the model at once, but the card stays
    /// until the list is built again. The test rebuilds it in two ways, by switching between the
    /// tabs and by leaving the page and returning.
    /// </summary>
    [Fact]
    public void ARemovedFavouriteStaysUntilTheListIsOpenedAgain()
    {
        Open("home/");
        // The last of the cards above the favourites.
        Host.WaitFor("Meters");
        AddFavourite("101", 1);
        AddFavourite("102", 2);
        // The condition has a side effect. As long as "My songs" isn't found, Scrolled moves the
        // list to its end again and returns false, so stepping goes on. Once it is found, || skips
        // the scrolling.
        Host.StepUntil(() => Host.Stage.Scenes.Find("My songs") is not null || Scrolled());
        var favourites = ShownSongs;
        Assert.Equal(2, favourites.Length);
        // Swapping in null removes the entry from the favourites.
        MySongs.CursorFavourites().Cursor("102").Swap(static _ => null);
        Host.Step(60);
        Assert.Equal(favourites, ShownSongs);
        Host.Click("Recently played");
        Host.Step(60);
        Assert.Empty(ShownSongs);
        Host.Click("Favourites");
        Host.Step(60);
        // The list without its first entry is expected because 102 has the later date and was on
        // top.
        Assert.Equal(favourites[1..], ShownSongs);
        MySongs.CursorFavourites().Cursor("101").Swap(static _ => null);
        Host.Step(60);
        Assert.Equal(favourites[1..], ShownSongs);
        // Another route and the way back open the list anew, which finally drops 101 as well.
        RouterSingleton.PushUrl("settings/");
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Empty(ShownSongs);

        bool Scrolled()
        {
            ScrollToEnd();
            return false;
        }
    }

    /// <summary>
    /// The same ScrollView is kept across the logout, so the check is that the existing list moves
    /// and not that a new one starts at its top.
    /// </summary>
    [Fact]
    public void AnotherLearnerFindsThePageAtItsTop()
    {
        Open("home/");
        Host.WaitFor("Meters");
        var list = Host.Find("List").GetOrAdd<ScrollView>();
        ScrollToEnd();
        // Makes sure that the page really was scrolled. Otherwise the wait at the end would
        // succeed at once and prove nothing.
        Assert.True(list.Content.Position.Y > 100);
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(() => list.Content.Position.Y < 1);
    }

    [Fact]
    public void ShowsAnotherDocument()
    {
        Open("home/");
        Host.WaitFor("Home continue");
        // The document goes straight to the open view. Its single text item must appear, and the
        // cards of the previous document must be gone.
        Host.Stage.Scenes.Find<BrowserWithSongsView>()?.ResetContent(JsonNode.Parse(
            """{ "fetched_from": "other.json", "content": [{ "type": "text", "id": "a", "content": "Hello" }] }"""));
        Host.Step(5);
        Assert.Equal("Hello", Host.Find("Words").Get<TextLabel>()?.Text);
        Assert.Null(Host.Stage.Scenes.Find("Home continue"));
    }

    /// <summary>
    /// All the lessons below the headings that matter here are recorded as completed, so the
    /// highlight can't come from the next open lesson but only from the click.
    /// </summary>
    [Fact]
    public void TheClickedHeadingOfCompletedLessonsStaysHighlighted()
    {
        // Each text holds a collection and a lesson number: "module_1_1 5" is split into lesson 5
        // of module_1_1.
        Open("practicepage/", static model => model with
        {
            ContentVisits = new[] { "module_1_1 5", "module_1_1 6", "module_1_2 2", "module_1_2 5", "module_1_2 6" }
                .Select(static lesson => lesson.Split(' ')).Aggregate(model.ContentVisits, static (visits, lesson) =>
                    visits.WithCollectionLessonCompleted(lesson[0], int.Parse(lesson[1]))),
        });
        Host.WaitFor("Jams");
        Host.Step(60);
        Host.Click("Jams");
        Host.Step(60);
        var headings = Host.Find("Bookmarks").Children;
        Assert.Equal(["Chords", "Songs", "Jams"], headings.Select(static heading => heading.Name));
        // Colours are compared with each other and not with fixed values. The two headings that
        // weren't clicked must match, and "Jams" at index 2 must differ from them.
        var colours = headings.Select(static heading => heading.Get<TextLabel>()!.Colour).ToArray();
        Assert.Equal(colours[0], colours[1]);
        Assert.NotEqual(colours[1], colours[2]);
    }

    [Fact]
    public void ACompletedPracticeTaskIsTicked()
    {
        Open("practicepage/", static model => model with
        {
            ContentVisits = new[] { "1_1", "1_2", "1_3", "2_4" }
                .Aggregate(model.ContentVisits, static (visits, module) =>
                    visits.WithCollectionCompleted("module_" + module)),
        });
        Host.WaitFor("Practise");
        Host.Step(60);
        Host.Click("Practise");
        // The URL names the task by its index in the session. Waiting for index 0 ensures that the
        // completion below is credited to the first task and not to the page that was open before.
        Host.StepUntil(static () => RouterSingleton.CurrentUrl?.Contains("practice_session_task=0") == true);
        Progression.Complete(RouterSingleton.CurrentUrl);
        Host.Step(5);
        var tasks = CoreModelLocator.CoreModel.Value.PracticeSessionData.CurrentPracticeSession.Tasks ?? [];
        // The second task guards against ticking too much. A session with fewer than two tasks
        // fails as well, because the sequences then differ in length.
        Assert.Equal([true, false], tasks.Take(2).Select(static task => task.Completed));
    }

    /// <summary>
    /// Holds back the answer to one request so that the state before the rules arrive can be
    /// observed. Until then there are no meters and the level ring is empty. Afterwards both show
    /// the progress from the model.
    /// </summary>
    [Fact]
    public void LevelsAreShownOnceTheirRulesAreLoaded()
    {
        TaskCompletionSource<HttpResponseMessage?> answer = new();
        // Kept so that requests other than the one for the rules are still answered as before.
        var others = Cloud.Web.Interceptor!;
        Cloud.Web.Interceptor = request =>
            request.RequestUri?.AbsolutePath.EndsWith("ProgressionConfig.json") == true ? answer.Task : others(request);
        // The request for the rules stays open on purpose, so the host is told that no work is
        // pending.
        Host.HasPendingWork = static () => false;
        Open("home/", static model => model with
        {
            ProgressionData = model.ProgressionData with
            {
                CategoryLevelData = new() { SongsXp = 130, UnclaimedSongsLevel = 4, SongsLevel = 3 },
                UkuleleLevelData = new(3, 2),
            },
        });
        Host.WaitFor("Home continue");
        Assert.Null(Host.Stage.Scenes.Find("Meters"));
        Assert.Equal(0, UkuleleLevel(), 0.01);
        // Completes the held request without a substitute response.
        answer.SetResult(null);
        var songs = Host.WaitFor("Meters").Find("Songs");
        Assert.Contains(songs!.GetAllBelow<Ring>(), static ring => ring.Amount is > 0 and < 1);
        Assert.Equal(0.33, UkuleleLevel(), 0.01);

        // The level ring is the last one below this object, so a ring added after it would change
        // what is measured.
        float UkuleleLevel() => Host.Find("Progress so far").GetAllBelow<Ring>()[^1].Amount;
    }

    /// <summary>
    /// A count of three digits is the wide case: the number must fit into its label, and the header
    /// must not run into the menu button.
    /// </summary>
    [Fact]
    public void ALongStreakFitsOnOneLine()
    {
        Open("home/");
        // The events are dated by the host's clock, because the page counts the streak from the
        // same time. Week 0 is today and week 109 lies 763 days back, which makes 110 weeks
        // without a gap.
        var today = Host.Time.GetUtcNow().UtcDateTime;
        Progression.ProgressionData.CursorProgressionEvents().Reset(Enumerable.Range(0, 110).ToTrie(
            static week => $"{week}",
            week => new ProgressionEvent { streakItem = true, Timestamp = today.AddDays(-7 * week) }));
        Host.Step(10);
        var weeks = Host.WaitFor("flame").Find("Number")!.GetOrAdd<TextLabel>();
        Assert.Equal("110", weeks.Text);
        // A label narrower than its preferred width would wrap or cut the number.
        Assert.True(weeks.Rect.Size.X >= weeks.PreferredWidth);
        var header = Host.Find("Progress so far");
        var (level, menu) = (header.Find("Level")!.Rect, header.Parent!.Find("menu")!.Rect);
        // Corners 0 and 2 lie opposite each other, so this compares the right edge of the level
        // with the left edge of the menu.
        Assert.True(level.WorldCorners()[2].X <= menu.WorldCorners()[0].X);
    }

    [Fact]
    public void HidingStreaksUpdatesTheOpenPage()
    {
        Open("home/");
        Host.WaitFor("flame");
        // Changed only after the flame is visible, so that the open page itself has to react, and
        // within a single frame.
        HideStreaksExperiment.Instance!.StreaksEnabled = false;
        Host.Step();
        Assert.Null(Host.Stage.Scenes.Find("flame"));
    }

    [Fact]
    public void AClosedPromotionStaysHidden()
    {
        // Published before the page opens, so that the banner is there when Home is built.
        Wait(Cloud.Configuration.PublishAsync("t3_promo_banner",
            """{ "visible": true, "campaignId": "spring", "title": "Songs of spring", "link": "play/" }"""));
        Open("home/");
        Host.WaitFor("Promotion");
        Host.Step(60);
        Host.Click("close");
        Host.StepUntil(() => Host.Stage.Scenes.Find("Promotion") is null);
        // Asks the state for the banner again. An empty result shows that the banner was dismissed
        // and not merely removed from the scene.
        Assert.Empty(PromotionalBannerWidgetState.RenderPromotionalBanner());
    }
}
