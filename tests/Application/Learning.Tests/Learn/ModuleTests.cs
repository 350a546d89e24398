/*
 * Runs the application against the packaged page of module_1_3 and checks what its completion
 * records, rewards and offers. Most tests call OpenWithLessons first, which puts finished lessons
 * into the core model, and then ShowPage, which has the page scanned as if it had been opened. The
 * scan decides whether the module is complete and brings up the popup, whose buttons the tests
 * then click. The unit and diploma tests go through real URLs instead.
 */
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>The page of a module, and its celebration after the last lesson.</summary>
public sealed class ModuleTests : ApplicationTest
{
    private const string Module = "module_1_3";

    private static ContentVisitData Visits => CoreModelLocator.CoreModel.Value.ContentVisits;

    /// <summary>
    /// Reads and parses the file at each access. A test that edits the page must therefore keep the
    /// node in a local and pass that same node to ShowPage; its edits reach no other test.
    /// </summary>
    private static JsonNode Document =>
        JsonNode.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "pages", "learn", Module + ".json")));

    private static IEnumerable<ProgressionSubtype> Rewards => CoreModelLocator.CoreModel.Value.ProgressionData
        .ProgressionEvents.Values.Select(static done => done.progressionSubtype);

    /// <summary>
    /// Puts the learner at the third module, with module_1_2 completed and lessons 1 to the given
    /// number done. Each lesson is recorded twice, in its collection and as the visit state of its
    /// own link, such as "lesson/3-1". With 0 the range is empty, and only the skip, the known
    /// modules and module_1_2 remain.
    /// </summary>
    private void OpenWithLessons(int completed)
    {
        Open();
        // The nodes of the activities arrive some steps after opening. The model is changed only
        // then, so that the later scan can look the lessons up.
        Host.StepUntil(() => ActivityDataManager.Instance?.ActivityNodes is not null);
        CoreModelLocator.CoreModel.Swap(model => model with
        {
            ContentVisits = Enumerable.Range(1, completed).Aggregate(
                model.ContentVisits.WithSkip("standard", 2).WithKnown("standard", 2).WithCollectionCompleted("module_1_2"),
                static (visits, lesson) => visits.WithCollectionLessonCompleted(Module, lesson)
                    .WithContentVisitState($"lesson/3-{lesson}", ContentState.Completed)),
        });
        Host.Step();
    }

    /// <summary>
    /// Scans the page without navigating to it, waits until its visit is recorded, and gives the
    /// popup 60 steps to appear. On a second call the visit is recorded already, so only those 60
    /// steps separate the scan from the checks.
    /// </summary>
    private void ShowPage(JsonNode page)
    {
        ContentVisitStateController.Instance!.ScanContent(page);
        Host.StepUntil(static () => Visits.GetContentVisitState($"learn/{Module}.json") == ContentState.Visited);
        Host.Step(60);
    }

    [Fact]
    public void TheLastLessonCompletesTheModuleOnceAndOffersASong()
    {
        OpenWithLessons(completed: 6);
        ShowPage(Document);
        // The second scan must not celebrate again. If it did, another "Module completed" would
        // still be found after the click has closed the first.
        ShowPage(Document);
        Assert.Equal(CompletionState.Completed, Visits.GetCollectionCompletionState(Module));
        Assert.Equal(ContentState.Completed, Visits.GetContentVisitState("lesson/3-6"));
        // Module_1_1 is still open here, so the unit of three modules is not complete and must not
        // be rewarded.
        Assert.DoesNotContain(ProgressionSubtype.CompleteUnit, Rewards);
        Host.Click("Play a song with your chords");
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Module completed"));
        Assert.StartsWith("play/?m=minimized&chord=C&chord=Am&chord=F&chord=C7&", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void TheLastModuleOfAUnitLeadsToItsDiploma()
    {
        OpenWithLessons(completed: 6);
        // Adds the one module of the unit that OpenWithLessons leaves open. With 1_2 from the
        // setup and 1_3 from the scan, all three are complete, which earns CompleteUnit.
        CoreModelLocator.CoreModel.ContentVisitDataCursor().Swap(
            static visits => visits.WithCollectionCompleted("module_1_1"));
        ShowPage(Document);
        Assert.Contains(ProgressionSubtype.CompleteUnit, Rewards);
        Host.Click("Your diploma is waiting");
        Host.WaitFor("I can tune my ukulele");
    }

    [Fact]
    public void TheUnitLeadsToItsDiplomaFromTheModuleWithTheNextLesson()
    {
        Open("learn/module_1_1.json?day=1&collection=module_1_1");
        Host.Click("Unit: Basics");
        Host.WaitFor("Finish modules 1 to 3, and this diploma is yours.");
        RouterSingleton.GoBack();
        // Clicks the unit once more after going back, as the way to the diploma must still be
        // there on return.
        Host.Click("Unit: Basics");
    }

    [Fact]
    public void TheUnitOfAClaimedDiplomaLeadsToItWithoutTheChecklist()
    {
        Open("learn/module_1_1.json?day=1&collection=module_1_1", static model => model with
        {
            ContentVisits = new[] { "1_1", "1_2", "1_3" }.Aggregate(
                model.ContentVisits, static (visits, module) => visits.WithCollectionCompleted("module_" + module)),
        });
        Progression.GainDiploma(new()
        {
            diplomaId = "basics", claimedUserName = "Noa", claimedEmail = "noa@example.com",
        });
        // Opens the middle module of the unit, since the earned diploma must be offered on any of
        // its pages and not just on the last.
        RouterSingleton.PushUrl("learn/module_1_2.json?day=2&collection=module_1_2");
        Host.WaitFor("You have earned this diploma");
        Host.Click("You have earned this diploma");
        Host.WaitFor("Show my diploma");
        Host.Step(60);
        // Escape must close the diploma and return to the module from which it was opened.
        Host.PressKey(Key.Escape);
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("learn/module_1_2.json"));
    }

    [Fact]
    public void AToastDoesNotCoverTheButtonsOfAPopup()
    {
        OpenWithLessons(completed: 6);
        ToastManager.Show("Something to know", position: ToastPosition.Bottom, duration: 20);
        ShowPage(Document);
        // Keeps the two rects and not their corners, because the corners of the toast are read
        // again once the popup is gone. While the popup is open the toast must lie wholly above
        // the button; afterwards it must drop to the lowest third of the screen. Its duration of
        // 20 lets it outlast both waits.
        var (toast, button) = (Host.Find("Toast").Rect, Host.Find("Play a song with your chords").Rect);
        Assert.True(toast.WorldCorners()[0].Y > button.WorldCorners()[1].Y);
        Host.Click("Play a song with your chords");
        Host.Step(60);
        Assert.True(toast.WorldCorners()[0].Y < Host.Stage.Surface.Height / 3);
    }

    [Fact]
    public void DoesNotOfferANextModuleThatIsAlreadyCompleted()
    {
        OpenWithLessons(completed: 6);
        CoreModelLocator.CoreModel.ContentVisitDataCursor().Swap(
            static visits => visits.WithCollectionCompleted("module_2_4"));
        ShowPage(Document);
        Host.Click("Back to the path");
        Host.Step(60);
        Assert.Equal("learn/", RouterSingleton.CurrentUrl);
    }

    /// <summary>The songs need the chords of all modules up to this one, and the daily practice needs three
    /// modules.</summary>
    [Fact]
    public void ACourseLeadsBackToThePathAndOffersNothingElse()
    {
        OpenWithLessons(completed: 6);
        // Empties the selected modules that the setup left behind, while the finished lessons
        // stay. The module is then still celebrated, but the popup has only the way back.
        CoreModelLocator.CoreModel.ContentVisitDataCursor().Swap(
            static visits => visits with { CollectionModuleSelected = new PersistentTrie<string, int>() });
        ShowPage(Document);
        Assert.Equal(["Back to the path"], Host.Find("Module completed").Find("Buttons")!.Children
            .Select(static button => button.GetBelow<TextLabel>()?.Text));
        Host.Click("Back to the path");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "learn/");
    }

    /// <summary>Pages come from the server. They name the picture, or give its number.</summary>
    [Theory]
    [InlineData("nowhere")]
    [InlineData("3")]
    [InlineData("99")]
    public void CelebratesAModuleWhosePictureOrDiplomaIsUnknown(string picture)
    {
        OpenWithLessons(completed: 6);
        var page = Document;
        var popup = page["content_tracking"]["collection_popup"];
        (popup["image_id"], popup["diploma_id"]) = (picture, "unknown");
        ShowPage(page);
        var shown = Host.Find("Module completed");
        // The celebration must survive a picture it cannot resolve and still show a hero. The unit
        // part, which depends on the diploma, is left out.
        Assert.NotNull(shown.Find("Hero"));
        Assert.Null(shown.Find("Unit"));
    }

    [Theory]
    [InlineData(5, true)]
    [InlineData(0, false)]
    public void AModuleWithAnOpenOrUnknownLessonStaysIncomplete(int completed, bool isKnown)
    {
        OpenWithLessons(completed);
        var page = Document;
        // The second row gives each card a link that no lesson has. A lesson that cannot be found
        // must count as open, or the module would complete with nothing done. The first row leaves
        // just lesson 6 of 6 open.
        if (!isKnown)
        {
            foreach (var item in page["content"].Items)
                item["data_link"] = "lesson/unknown";
        }

        ShowPage(page);
        Assert.Equal(CompletionState.Incompleted, Visits.GetCollectionCompletionState(Module));
    }
}
