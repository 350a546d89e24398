/*
 * Drives the app through a simulated host to check how diplomas are earned, claimed, saved and
 * printed, and how stars are claimed on the progress page. Tests open a page by its URL, find
 * scene objects by name, click or type, and step the host so that the app can react. The results
 * are read from the shared progression model, from labels or from files. OpenDiploma must come
 * before CompleteUnit, because the modules of a unit are looked up in data that OpenDiploma waits
 * for.
 */
using System.Text;
using Backend;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

public sealed class DiplomaTests : ApplicationTest
{
    /// <summary>
    /// The first entry has to be the diploma with the id "basics", and All[1] the one with
    /// "coreskills", because the URLs below spell these ids out.
    /// </summary>
    private static readonly Diploma Basics = Diploma.All[0];

    [Fact]
    public void CompletingAUnitEarnsItsDiploma()
    {
        OpenDiploma();
        // Without a completed unit, the page has none of the checkboxes. This proves that the
        // later wait sees an effect of CompleteUnit.
        Assert.Null(Host.Stage.Scenes.Find(Basics.Checkboxes[0]));

        CompleteUnit(unit: 1);
        RouterSingleton.PushUrl("diploma/basics");
        Host.StepUntil(() => Host.Stage.Scenes.Find(Basics.Checkboxes[0]) is not null);
        Host.Step(60);
        // "Continue" appears once the abilities are ticked, so it has to be missing before the
        // loop.
        Assert.Null(Host.Stage.Scenes.Find("Continue"));
        foreach (var ability in Basics.Checkboxes)
            Host.Click(ability);
        Host.Step(5);
        Host.Click("Continue");
        Host.Step(5);

        Host.Click("As it should appear on the diploma");
        // The accents and the tag have to reach the model unchanged. A name treated as markup or
        // reduced to ASCII would fail the comparison below.
        Host.Type("Zoë <b>Żółć");
        // Enter moves on from the name to the email, which is why the next text isn't added to the
        // name.
        Host.PressKey(Key.Enter);
        Host.Step(5);
        Host.Type("zoe@");
        Host.Step(5);
        Assert.Null(Host.Stage.Scenes.Find("Claim my diploma"));
        Host.Type("example.com");
        Host.Step(5);
        Host.Click("Claim my diploma");
        Host.Step(30);
        var claimed = Progression.ProgressionData.Value.DiplomasEvents["basics"];
        Assert.Equal("Zoë <b>Żółć", claimed.claimedUserName);

        // In a low window the button still has to lie above the lower edge, where Y is 0.
        Host.Resize(1366, 768);
        Host.Step(5);
        Assert.True(Host.Find("Back to my progress").Rect.WorldCorners()[0].Y > 0);
        Host.Click("Save the picture");
        // The object keeps its name while its label changes, so the same search finds it after the
        // click.
        Assert.Equal("Save it again", Host.Find("Save the picture").GetBelow<TextLabel>()?.Text);
        var files = Directory.GetFiles(Host.Folders.Data, "basics.*", SearchOption.AllDirectories);
        // One click writes both formats, once each. Sorting makes the check independent of the
        // order in which the folder lists them.
        Assert.Equal([".pdf", ".png"], files.Select(Path.GetExtension).Order());

        // A diploma that is opened again keeps its date.
        RouterSingleton.PushUrl("diploma/basics?claim=true");
        Host.WaitFor("Show my diploma");
        Host.Step(60);
        Host.Click("Show my diploma");
        Host.Step(30);
        // Compares the whole event with the one read after the first claim, so neither the date
        // nor the name or email may have changed.
        Assert.Equal(claimed, Progression.ProgressionData.Value.DiplomasEvents["basics"]);

        // The next diploma uses the same name.
        CompleteUnit(unit: 2);
        RouterSingleton.PushUrl("diploma/coreskills");
        Host.WaitFor(Diploma.All[1].Checkboxes[0]);
        Host.Step(60);
        foreach (var ability in Diploma.All[1].Checkboxes)
            Host.Click(ability);
        Host.Step(5);
        Host.Click("Continue");
        Host.Step(5);
        // Nothing is typed this time: the button can be clicked at once because the name and email
        // of the first claim are filled in.
        Host.Click("Claim my diploma");
        Host.Step(30);
        Assert.Equal(
            "zoe@example.com", Progression.ProgressionData.Value.DiplomasEvents["coreskills"].claimedEmail);
    }

    /// <summary>A link can lose its end, and with it the diploma's id.</summary>
    [Fact]
    public void AnUnknownDiplomaLeadsToTheProgressPage()
    {
        Open("home/");
        RouterSingleton.PushUrl("diploma/");
        Host.WaitFor("My progress");
        Host.Step(60);
        Assert.Equal("profile/", RouterSingleton.CurrentUrl);
        // Going back has to leave the progress page. If the broken link had stayed in the history,
        // it would lead straight to the progress page again.
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("My progress"));
    }

    [Theory]
    [InlineData("Noa Lind", true)]
    [InlineData("Wolfeschlegelsteinhausenbergerdorff de la Peña y Gutiérrez", false)]
    public void ALongNameIsShrunkToFitTheDiploma(string name, bool isLarge)
    {
        var label = DiplomaA4.SetupA4Diploma(Basics, name, "").Find("Name")?.Get<TextLabel>();
        Assert.Equal(name, label?.Text);
        // A missing label fails here too, because comparing null with <= gives false. The next
        // line alone would let it pass for the long name.
        Assert.True(label?.PreferredWidth <= 340);
        // 40 is the size of a name that fits without shrinking; the long name must end up with
        // another size to stay within the width of 340.
        Assert.Equal(isLarge, label?.Style.Size == 40);
    }

    /// <summary>The cloud requests the picture on another thread.</summary>
    [Fact]
    public void PrintsACertificateAsAPdf()
    {
        Open();
        var printing = Task.Run(static () => DiplomaA4.ToPdf(new Certificate("basics", "Noa Lind", "March 2, 2025")));
        // A PDF begins with these four characters. Decoding the binary rest as ASCII loses data,
        // but doesn't affect the start.
        Assert.StartsWith("%PDF", Encoding.ASCII.GetString(Wait(printing)));
    }

    [Fact]
    public void StarsAreClaimedOnTheProgressPage()
    {
        Open("profile/");
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null);
        // A new learner first gets the explanation in two steps, which has to be finished before
        // the stars can be taken.
        foreach (var step in new[] { "Next", "Got it" })
        {
            Host.StepUntil(() => Host.Stage.Scenes.Find(step) is not null);
            Host.Step(30);
            Host.Click(step);
        }

        Host.Step(60);
        Assert.True(CoreModelLocator.CoreModel.Value.TirrookeData.ProfileTutorialShown);
        Progression.ProgressionData.CursorCategoryLevelData().Swap(static levels => levels with { SongsXp = 100 });
        Host.Step(5);
        // Read before the click, since claiming changes it. The learner starts without stars, so
        // the total afterwards has to equal this number.
        var waiting = Progression.ProgressionData.Value.CategoryLevelData[ProgressionCategory.Songs].Unclaimed;
        Assert.True(waiting > 0);
        Host.Click("Take the stars");
        Host.Step(240);
        Assert.Equal(waiting, Progression.ProgressionData.Value.UkuleleLevelData.TotalStars);
        Assert.Equal($"{waiting}", Host.Find("Level").Find("Stars/Count")?.Get<TextLabel>()?.Text);
        Assert.Null(Host.Stage.Scenes.Find("Take the stars"));
    }

    [Fact]
    public void StarsClaimedInQuickSuccessionAllCount()
    {
        Open("profile/", static model => model with
        {
            TirrookeData = model.TirrookeData with { ProfileTutorialShown = true },
        });
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null);
        // Two categories gain levels, so a second button remains after the first claim.
        Progression.ProgressionData.CursorCategoryLevelData().Swap(
            static levels => levels with { ChordsXp = 4000, SongsXp = 60 });
        Host.WaitFor("Take the stars");
        Host.Step(30);
        Host.Click("Take the stars");
        Host.Step(30);
        // Only 30 steps after the first click, so the second claim can begin while the stars of
        // the first are still being counted.
        Host.Click("Take the stars");
        Host.Step(400);
        // The label has to catch up with the model after both claims, whatever number of stars
        // this XP gives.
        Assert.Equal(
            $"{Progression.ProgressionData.Value.UkuleleLevelData.TotalStars}",
            Host.Find("Level").Find("Stars/Count")?.Get<TextLabel>()?.Text);
    }

    /// <summary>A unit that was skipped isn't continued by the learner's next lesson.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(9)]
    public void ALockedDiplomaShowsWhatIsMissing(int firstModule)
    {
        // Skipping to module 1 passes over nothing, while skipping to 9 passes over modules 1 to
        // 3, which the diploma needs. Both cases have to lead to module 1, since skipped modules
        // aren't completed ones.
        Open("profile/", model => model with
        {
            ContentVisits = model.ContentVisits.WithSkip("standard", firstModule),
            TirrookeData = model.TirrookeData with { ProfileTutorialShown = true },
        });
        Host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Step(5);
        Host.Click(Basics.Name);
        Host.Step(60);
        Assert.StartsWith("learn/module_1_1.json", RouterSingleton.CurrentUrl);
        // A direct link to the locked diploma is not redirected, but explains what is missing.
        RouterSingleton.PushUrl("diploma/basics");
        Host.Step(60);
        Assert.NotNull(Host.Find("Finish modules 1 to 3, and this diploma is yours."));
        Host.Click("Back to my progress");
        Host.Step(60);
        Assert.Equal("profile/", RouterSingleton.CurrentUrl);
    }

    private void OpenDiploma()
    {
        Open("diploma/basics");
        Host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Step(5);
    }

    /// <summary>
    /// Marks the modules of a unit as completed by folding them into one new state: with modules a
    /// and b, the visits gain a, then b, and are swapped once. If the activity data isn't there
    /// yet, the list is empty and nothing is completed.
    /// </summary>
    private void CompleteUnit(int unit)
    {
        CoreModelLocator.CoreModel.ContentVisitDataCursor().Swap(visits =>
            (ActivityDataManager.Instance?.GetModulesForUnit(unit, "standard") ?? [])
                .Aggregate(visits, static (all, module) =>
                all with { CollectionsCompleted = all.CollectionsCompleted.Assoc(module, CompletionState.Completed) }));
        Host.Step();
    }
}
