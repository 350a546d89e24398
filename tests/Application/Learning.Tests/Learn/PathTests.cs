/*
 * Checks the packaged path as the running application loads it: its modules, the way into a lesson
 * and back, the choice of the next lesson and the visits of songs. The tests wait until
 * ActivityDataManager has its nodes, since its lookups rest on them.
 */
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>The packaged learning path in the running application.</summary>
public sealed class PathTests : ApplicationTest
{
    /// <summary>
    /// The title of the page with the greatest depth, which is the one on top, or null while there
    /// is no page.
    /// </summary>
    private string? ShownTitle =>
        Host.Stage.Scenes.FindAll<PageView>().MaxBy(static view => view.Entry.Depth)?.Entry.Title;

    [Fact]
    public void ALessonOpensItsPageAndBackReturns()
    {
        Open();
        Host.StepUntil(() => ActivityDataManager.Instance?.ActivityNodes is not null);
        var path = ActivityDataManager.Instance!;
        var modules = Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "pages", "learn"), "module_?_*.json");
        // Both sides are sorted, so the test compares which modules exist and not their order. A
        // packaged module missing from the path fails it, as does one without a file.
        Assert.Equal(
            modules.Select(Path.GetFileNameWithoutExtension).Order(),
            path.GetCollectionNamesForLearningPath("standard").Order());
        Assert.Equal("module_1_1", Progression.GetCurrentLearningPathCollection());

        var song = path.GetNode(6, "module_1_1");
        Assert.Equal("Frère Jacques – Kettle's On", song["title"].AsText);
        RouterSingleton.PushUrl("lesson/1-3?collection=module_1_1&lesson_number=3&module_number=1");
        Host.StepUntil(() => ShownTitle == "Tune");
        Assert.StartsWith("lesson/1-3", RouterSingleton.CurrentUrl);
        RouterSingleton.GoBack();
        Host.StepUntil(() => ShownTitle == "Home");
    }

    /// <summary>The order of lessons can change between versions, while the finished ones stay finished.</summary>
    [Theory]
    [InlineData("", 1)]
    [InlineData("1", 3)]
    [InlineData("1,2", 3)]
    [InlineData("1,2,3", 4)]
    [InlineData("1,2,3,4,5,6", 0)]
    public void TheNextLessonIsTheFirstIncompleteOne(string done, int next)
    {
        // Finished lessons are stored as numbers joined by commas. "1,2,3" leads to lesson 4, an
        // empty text to lesson 1, and a list of all six to 0, which means that none is left.
        Open("home/", model => model with
        {
            ContentVisits = model.ContentVisits with
            {
                CollectionLessonsCompleted = model.ContentVisits.CollectionLessonsCompleted.Assoc("module_1_2", done),
            },
        });
        Host.StepUntil(() => ActivityDataManager.Instance?.ActivityNodes is not null);
        Assert.Equal(next, ActivityDataManager.Instance!.GetNextLesson("module_1_2"));
    }

    [Fact]
    public void OpeningASongAsALessonMarksTheSongAsVisited()
    {
        Open();
        Host.StepUntil(() => ActivityDataManager.Instance?.ActivityNodes is not null);
        // The lesson's URL does not contain the song's number. The visit must still be found under
        // song 104, the one that lesson 6 plays.
        ContentVisitStateController.Instance!.OnNavigateToUrl("lesson/1-6?collection=module_1_1&lesson_number=6");
        Host.Step();
        Assert.Equal(ContentState.Visited, CoreModelLocator.CoreModel.Value.ContentVisits.GetSongVisitState("104"));
    }
}
