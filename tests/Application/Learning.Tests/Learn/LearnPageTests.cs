/*
 * Walks through the learning path, the module pages and the courses, and checks which module is
 * current, which are locked and where navigation leads. Lessons are mostly completed through
 * Progression with a URL that names the collection and the lesson number, as if they had been
 * played. The results are read from the shared model by way of Visits, from the router or from the
 * scene. Pages load and animate over several frames, so a test waits for an object and often steps
 * further before it clicks.
 */
using Orvo.Music.Instrument;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

public sealed class LearnPageTests : ApplicationTest
{
    /// <summary>
    /// Read anew on each access. A value kept from an earlier access would not show later
    /// completions.
    /// </summary>
    private static ContentVisitData Visits => CoreModelLocator.CoreModel.Value.ContentVisits;

    /// <summary>
    /// Filters the packaged standard path with the current progress and reads the lock from the
    /// result, without looking at the page on screen. Single throws if the module is missing or
    /// listed twice.
    /// </summary>
    private static bool IsLocked(string module) => PathFilters
        .Apply(JsonNode.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "pages", "learn", "standard.json"))))
        ["content"].Items.Single(item => item["module"].AsText == module)["soft_lock"].AsBool;

    [Fact]
    public void CompletingTheFirstModuleLeadsToTheSecond()
    {
        Open("learn/");
        Host.Step(30);
        Host.Click("LearnCard_Module");
        Host.Step(60);
        Assert.StartsWith("learn/module_1_1.json", RouterSingleton.CurrentUrl);
        Host.Click("LearnCard");
        Host.Step(60);
        Assert.StartsWith("lesson/1-2?", RouterSingleton.CurrentUrl);
        // The other lessons' URLs are derived from the one that is open. For lesson 3, "1-2"
        // becomes "1-3" and "lesson_number=2" becomes "lesson_number=3", while the rest of the
        // query stays.
        foreach (var lesson in FirstModule.Lessons)
        {
            Progression.Complete(RouterSingleton.CurrentUrl?.Replace("1-2", $"1-{lesson}")
                .Replace("lesson_number=2", $"lesson_number={lesson}"));
        }

        // Completing all the lessons doesn't complete the module yet. That happens only when the
        // learner is back on the module's page, which the next two lines check.
        Assert.NotEqual(CompletionState.Completed, Visits.GetCollectionCompletionState("module_1_1"));
        RouterSingleton.GoBack();
        Host.StepUntil(static () => Visits.GetCollectionCompletionState("module_1_1") == CompletionState.Completed);
        // The filters depend on the progress, so the page is filtered after the completion. Its
        // last item then carries the button to the next module.
        var page = PathFilters.Apply(FirstModule.Page);
        Assert.Equal("On to Module 2", page["content"].Items.Last()["buttonText"].AsText);
        RouterSingleton.PushUrl("learn/");
        Host.StepUntil(static () => Visits.GetSelectedModuleForCollection("learn_nux") == 2);
    }

    [Fact]
    public void ReturningFromACompletedLessonShowsTheNextOneUnlocking()
    {
        Open("learn/module_1_1.json");
        Host.WaitFor("LearnCard");
        // Without this check, a lock that opens on each visit would pass as well.
        Assert.Null(Host.Stage.Scenes.Find("Opening lock"));
        RouterSingleton.PushUrl("tune/");
        Host.Step(60);
        // Completed while another page is open, so that the module page notices the change only on
        // returning.
        Progression.Complete("lesson/1-2?collection=module_1_1&lesson_number=2");
        RouterSingleton.GoBack();
        Host.WaitFor("Opening lock");
        // The animation also has to end and remove its object.
        Host.StepUntil(() => Host.Stage.Scenes.Find("Opening lock") is null);
    }

    /// <summary>
    /// The first course is opened and loses its dot, while the four beside it keep theirs. The list
    /// of dots is read again in each check because the cards may be built later than the page.
    /// </summary>
    [Fact]
    public void ANewCourseIsMarkedUntilItIsOpened()
    {
        const string Dot = "New content/New";
        Open("learn/", static model => model with
        {
            InstrumentDefinitionData = model.InstrumentDefinitionData with { LearnPageState = LearnPageState.Courses },
        });
        Host.WaitFor("Featured card");
        Host.StepUntil(() => Host.Find("Featured card").Find(Dot)?.Active == true);
        Host.Click("Featured card");
        Host.WaitFor("LearnCard");
        RouterSingleton.GoBack();
        Host.WaitFor("Featured card");
        Host.StepUntil(() => Dots() is [false, true, true, true, true]);

        // A missing dot counts as inactive. If there are fewer than five cards, the pattern of the
        // caller doesn't match either.
        bool[] Dots() =>
        [
            .. Host.Find("Featured card").Parent!.Children.Where(static card => card.Name == "Featured card").Take(5)
                .Select(static card => card.Find(Dot)?.Active == true),
        ];
    }

    /// <summary>A learner who looked at the courses last time is led to the path, for example from Home. The page hasn't
    /// been built yet.</summary>
    [Fact]
    public void ALinkToTheWholePathLeavesTheCourses()
    {
        // The link is the first page to open, so it has to override the stored state while the
        // page is being built. The query is gone from the URL afterwards.
        Open(PathProgress.WholePathUrl, static model => model with
        {
            InstrumentDefinitionData = model.InstrumentDefinitionData with { LearnPageState = LearnPageState.Courses },
        });
        Host.WaitFor("LearnCard_Module");
        Assert.Equal("learn/", RouterSingleton.CurrentUrl);
    }

    /// <summary>
    /// Covers the lookups that the line uses to find its cards, including names and indices that
    /// don't exist: those give a height of 0, an empty result or no effect instead of an exception.
    /// </summary>
    [Fact]
    public void ThePathLineFindsItsCardsAndItsNodesCanBeClicked()
    {
        Open("learn/module_1_1.json");
        Host.WaitFor("LearnCard");
        Host.Step(40);
        var line = Host.Stage.Scenes.Find<LearnBackgroundLine>()!;
        var second = line.GetObjectByNameAndIndex("LearnCard", 1);
        Assert.Equal(second, line.GetObjectsByName("LearnCard").ElementAt(1));
        Assert.Equal(LearnCardRenderer.Height, line.GetFirstHeightByName("LearnCard"));
        Assert.Equal(0, line.GetFirstHeightByName("Nobody"));
        Assert.Null(line.GetObjectByNameAndIndex("LearnCard", 99).Object);
        List<string> pressed = [];
        line.SetNodeInteraction(1, () => pressed.Add("before"));
        // A second action for the same node replaces the first, so that only "now" is recorded.
        line.SetNodeInteraction(1, () => pressed.Add("now"));
        line.SetNodeInteraction(99, () => pressed.Add("nobody"));
        // An active card covers its dot.
        second.Object!.Active = false;
        // The nodes are in the same order as the cards, so index 1 belongs to the second card. The
        // middle of two opposite corners is the point to click.
        var node = line.Object.Children.Where(static child => child.Name == "NodePoint").ElementAt(1).Rect
            .WorldCorners();
        Host.Step();
        Host.Click((node[0] + node[2]) / 2);
        Assert.Equal(["now"], pressed);
    }

    [Fact]
    public void CardsAreOpaqueAgainAfterAPageWasLeftDuringItsAnimation()
    {
        Open("learn/");
        Host.WaitFor("LearnCard_Module");
        RouterSingleton.PushUrl("learn/module_1_1.json");
        // Goes on as soon as a card exists and not after a pause, so that the page is left while
        // it is still fading in.
        Host.StepUntil(() => Host.Stage.Scenes.Find("LearnCard") is not null);
        RouterSingleton.PushUrl("tune/");
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.WaitFor("LearnCard");
        Host.Step(30);
        // The fade must not stay where it was interrupted: the group around the cards has to be
        // fully opaque.
        Assert.Equal(1, Host.Find("LearnCard").Parent?.Get<Group>()?.Alpha);
    }

    /// <summary>
    /// The history lists the newest page first. The module page belongs to the previous instrument
    /// and disappears from between "tune/" and "learn/", while the pages that suit any instrument
    /// stay.
    /// </summary>
    [Fact]
    public void ChangingTheInstrumentRemovesItsModulesFromTheHistory()
    {
        Open("learn/");
        RouterSingleton.PushUrl("learn/module_1_1.json");
        RouterSingleton.PushUrl("tune/");
        Host.Step(60);
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(
            static _ => new(TuningType.Baritone));
        Host.Step(60);
        Assert.Equal(["tune/", "learn/", "home/"], RouterSingleton.Bookmark);
    }

    [Fact]
    public void AShortLoadingTimeShowsNoIndicator()
    {
        Open("learn/");
        Host.WaitFor("LearnCard_Module");
        Host.Step(90);
        RouterSingleton.PushUrl("learn/module_1_1.json");
        // Looks at each frame separately, because an indicator that flashes for one frame would be
        // missed by a single check at the end.
        for (var frame = 0; frame < 10; frame++)
        {
            Host.Step();
            Assert.Null(Host.Stage.Scenes.Find("Strings"));
        }
    }

    [Fact]
    public void SkippingTheTuningLessonCompletesIt()
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        // Lessons 1 and 2 are completed, which makes the tuning lesson the third and the next one.
        // Skipping it must therefore lead to lesson 4.
        Open("learn/module_1_1.json", static model => model with
        {
            ContentVisits = new[] { 1, 2 }.Aggregate(model.ContentVisits, static (visits, lesson) => visits
                .WithCollectionLessonCompleted($"lesson/1-{lesson}?collection=module_1_1&lesson_number={lesson}")),
        });
        Host.StepUntil(() => FindTuning() is not null);
        Host.Step(60);
        Host.Click(FindTuning()!.Rect.WorldMiddle);
        Host.WaitFor("Skip");
        Host.Step(60);
        Host.Click("Skip");
        Host.Step(60);
        Assert.StartsWith("learn/module_1_1.json", RouterSingleton.CurrentUrl);
        Assert.Equal(4, Visits.GetNextNotCompletedForCollection("module_1_1"));

        // Searches by text on each call, because the label doesn't exist until the page has
        // loaded. Null means that it isn't there yet.
        TextLabel? FindTuning() =>
            Host.Stage.Scenes.FindAll<TextLabel>().FirstOrDefault(static label => label.Text.Contains("Tune your"));
    }

    [Fact]
    public void ThePathOpensAtTheCurrentModule()
    {
        // The first eight modules are completed, so the path must select the ninth.
        Open("learn/", static model => model with
        {
            ContentVisits = new[] { "1_1", "1_2", "1_3", "2_4", "2_5", "2_6", "2_7", "2_8" }
                .Aggregate(model.ContentVisits, static (visits, module) =>
                    visits.WithCollectionCompleted("module_" + module)),
        });
        Host.WaitFor("The island strum");
        Host.StepUntil(static () => Visits.GetSelectedModuleForCollection("learn_nux") == 9);
    }

    /// <summary>
    /// The popup is opened over the path. Moving to another page has to close it, or its question
    /// would stay on top of that page.
    /// </summary>
    [Fact]
    public void TheQuestionWhetherToSkipAModuleEndsWithItsPage()
    {
        Open("learn/");
        SkipToModulePopup.Open(9, "learn/module_3_9.json");
        Host.WaitFor("Yes, skip to Module 9");
        RouterSingleton.PushUrl("tune/");
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Yes, skip to Module 9"));
    }

    /// <summary>
    /// Doing a lesson in module 9 leaves the learner at module 1 and module 8 locked. Only the
    /// confirmed skip moves the current module to 9, which also unlocks the modules before it.
    /// </summary>
    [Fact]
    public void ALessonDoneOutOfOrderDoesNotChangeTheCurrentModule()
    {
        Open("learn/module_3_9.json?day=9&collection=module_3_9");
        Host.WaitFor("LearnCard");
        Progression.Complete("lesson/9-1?collection=module_3_9&lesson_number=1");
        Host.Step();
        Assert.Equal("module_1_1", Progression.GetCurrentLearningPathCollection());
        RouterSingleton.PushUrl("learn/");
        Host.StepUntil(static () => Visits.GetSelectedModuleForCollection("learn_nux") == 1);
        Assert.True(IsLocked("module_2_8"));

        // The learner confirms that they want to start there.
        SkipToModulePopup.Open(9, "learn/module_3_9.json?day=9&collection=module_3_9");
        Host.WaitFor("Yes, skip to Module 9");
        Host.Step(30);
        Host.Click("Yes, skip to Module 9");
        Host.Step(60);
        Assert.Equal("module_3_9", Progression.GetCurrentLearningPathCollection());
        RouterSingleton.PushUrl("learn/");
        Host.StepUntil(static () => Visits.GetSelectedModuleForCollection("learn_nux") == 9);
        Assert.False(IsLocked("module_2_8"));
    }

    /// <summary>
    /// Module 12 of the standard path follows on the baritone path. Module 11 before it is open,
    /// and module 13 after it is locked.
    /// </summary>
    [Fact]
    public void TheCompletedBaritonePathLeadsToTheStandardPath()
    {
        Open("learn/", static model => model with
        {
            InstrumentDefinitionData = new(TuningType.Baritone),
            ContentVisits = new[] { "1_1", "1_2", "1_3" }.Aggregate(
                model.ContentVisits, static (visits, module) => visits.WithCollectionCompleted("module_bar_" + module)),
        });
        Host.WaitFor("Baritone complete");
        Host.Click("Baritone complete");
        // The message about the tuning shows that the click has also changed the instrument.
        Host.StepUntil(() => Host.Stage.Scenes.FindAll<TextLabel>().Exists(
            static label => label.Text.StartsWith("Lessons, chords and tuner are for G")));
        Host.StepUntil(static () => Visits.GetSelectedModuleForCollection("learn_nux") == 12);
        Assert.Equal("module_3_12", Progression.GetCurrentLearningPathCollection());
        Assert.Equal((false, true), (IsLocked("module_3_11"), IsLocked("module_3_13")));
        Assert.Null(Host.Stage.Scenes.Find("Baritone complete"));
        Host.WaitFor("LearnCard_Module");
        Host.Step(30);
    }

    [Fact]
    public void CompletingAPathReturnsToThePathInsteadOfTheCourses()
    {
        Open("learn/");
        // Leaves the page showing the courses, so that the return to the path below is a real
        // change.
        Host.Click("Courses");
        Host.WaitFor("Featured card");
        var last = JsonNode.Parse(
            File.ReadAllText(Path.Combine(Folders.Packaged, "pages", "learn", "module_4_19.json")));
        // The popup's content comes from the packaged page of module 19, so the test follows the
        // text and the button that are shipped there.
        ModuleCompletedPopup.OpenModuleCompletedPopup(last["content_tracking"]["collection_popup"]);
        Host.WaitFor("Back to the path");
        Host.Step(60);
        Host.Click("Back to the path");
        Host.WaitFor("LearnCard_Module");
    }

    [Fact]
    public void BaritonePlayersGetChordVideosForTheirTuning()
    {
        Open("learn/chords.json?breadcrumbs=practicepage/chords", static model => model with
        {
            InstrumentDefinitionData = new(TuningType.Baritone),
        });
        Host.WaitFor("LearnCard");
        Host.Click("LearnCard");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("video/", StringComparison.Ordinal));
        // The collections of the baritone have this prefix, as in the test of the completed
        // baritone path.
        Assert.Contains("module_bar_", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void AMissingModuleShowsAnErrorInsteadOfTheLastModule()
    {
        // Loads a working module first, so that there are cards and labels which could wrongly be
        // shown again for the missing one.
        Open("learn/module_1_1.json");
        Host.WaitFor("LearnCard");
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl("learn/module_9_9.json");
        // The condition also asserts, so that a card which appears only briefly on the way to the
        // error fails the test.
        Host.StepUntil(() =>
        {
            Host.Step();
            Assert.Null(Host.Stage.Scenes.Find("LearnCard"));
            return Host.Stage.Scenes.Find("Try again") is not null;
        });
        Host.Step(30);
        Assert.DoesNotContain(
            Host.Stage.Scenes.FindAll<TextLabel>(), static label => label.Text == "Meet your ukulele");
        // A module that exists must load normally after the error.
        RouterSingleton.PushUrl("learn/module_1_2.json");
        Host.WaitFor("LearnCard");
    }

    [Fact]
    public void AModuleThatFailedToLoadCanBeRetriedAndThePathKeepsItsPosition()
    {
        Open("learn/");
        Host.WaitFor("LearnCard_Module");
        // Scrolls the path away from its start. Without that, a position that was reset would look
        // the same as one that was kept.
        Host.TurnWheel(new(200, 400), -8);
        Host.Step(60);
        var position = Host.Find("LearnCard_Module").Rect.WorldPosition;
        var original = Cloud.Web.Interceptor;
        // Requests for module_1_1 fail as if the connection had been refused. Null leaves the
        // others without a substitute response.
        Cloud.Web.Interceptor = static request => request.RequestUri?.AbsolutePath.Contains("module_1_1") == true
            ? throw new HttpRequestException("refused") : Task.FromResult<HttpResponseMessage?>(null);
        RouterSingleton.PushUrl("learn/module_1_1.json");
        Host.WaitFor("Try again");
        Assert.Null(Host.Stage.Scenes.Find("LearnCard_Module"));
        // The interceptor has to be restored before the click, or the second attempt would fail
        // like the first.
        Cloud.Web.Interceptor = original;
        Host.Click("Try again");
        Host.WaitFor("LearnCard");
        Host.Click("Up");
        Host.WaitFor("LearnCard_Module");
        Assert.Equal(position, Host.Find("LearnCard_Module").Rect.WorldPosition);
    }

    [Theory]
    [InlineData("home/", "learn/chords.json?breadcrumbs=practicepage/chords", "home/")]
    [InlineData("challenge/", "learn/strum_patterns.json", "challenge/")]
    [InlineData("learn/module_1_1.json", "learn/module_1_2.json", "learn/")]
    public void TheArrowLeadsBackButFromOneModuleToTheNextItLeadsToThePath(string previous, string url, string expected)
    {
        // In the third row module 1 comes before module 2 in the history, but the arrow leads to
        // "learn/" and not back to module 1.
        Open(previous);
        RouterSingleton.PushUrl(url);
        Host.WaitFor("LearnCard");
        Host.Step(60);
        Host.Click("Up");
        Host.Step(60);
        Assert.Equal(expected, RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void ChoosingABaritoneOpensItsOwnPath()
    {
        Open("learn/");
        Host.Step(60);
        foreach (var button in new[] { "Courses", "Featured card" })
        {
            Host.Click(button);
            Host.Step(60);
        }

        Assert.StartsWith("learn/module_3_9.json", RouterSingleton.CurrentUrl);
        Host.Click("Up");
        Host.Step(60);
        Host.WaitFor("Featured card");
        // Shows the path once and then the courses again, so that the courses are the stored
        // choice when the instrument changes.
        RouterSingleton.PushUrl("learn/?whole_path=true");
        Host.WaitFor("LearnCard_Module");
        Host.Step(60);
        Host.Click("Courses");
        Host.WaitFor("Featured card");
        RouterSingleton.PushUrl("learn/?scroll=0");
        Host.WaitFor("Instrument card");
        foreach (var button in new[] { "Instrument card", "Baritone", "Continue" })
        {
            // The pause comes before each click, so that the previous step has finished moving and
            // the next button can be hit.
            Host.Step(60);
            Host.Click(button);
        }

        Host.WaitFor("Meet your baritone");
        // Choosing the instrument must also switch the stored state from the courses to the path.
        Assert.Equal(LearnPageState.Learn, CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.LearnPageState);
    }

    /// <summary>
    /// Scrolls through 200 steps and counts the cards that exist at the same time. A page that
    /// built a card for each step would reach 200.
    /// </summary>
    [Fact]
    public void ALongPageReusesItsCards()
    {
        var steps = Enumerable.Range(1, 200).Select(static i =>
            JsonNode.Object(("type", "learn_new"), ("id", $"{i}"), ("title", $"Step {i}"))).ToJsonArray();
        var original = Cloud.Web.Interceptor;
        // Serves a page that exists only in this test. Other requests go to the previous
        // interceptor, or get null if there was none.
        Cloud.Web.Interceptor = request => request.RequestUri?.AbsolutePath.EndsWith("/long.json") == true
            ? Task.FromResult<HttpResponseMessage?>(new()
            {
                Content = new StringContent($"{JsonNode.Object(("title", "Long"), ("content", steps))}"),
            })
            : original?.Invoke(request) ?? Task.FromResult<HttpResponseMessage?>(null);
        Open("learn/long.json");
        Host.WaitFor("LearnCard");
        var highestCount = 0;
        while (Host.Find("Learn").GetAllBelow<TextLabel>().All(static label => label.Text != "Step 200"))
        {
            Host.TurnWheel(new(200, 400), -10);
            Host.Step(10);
            // Inactive cards are counted too, since cards that were only hidden would still use
            // memory.
            highestCount = Math.Max(
                highestCount, Host.Find("Learn").GetAllBelow<LearnCardRenderer>(withInactive: true).Count());
            // Ends the loop with a failure if the last step is never reached.
            Assert.True(Host.Stage.Clock.Time < 120);
        }

        // The lower bound makes sure that cards were counted at all, and the upper one stays far
        // below the number of steps.
        Assert.InRange(highestCount, 8, 60);
    }
}
