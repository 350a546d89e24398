using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

public sealed class JoinedProgressTests : ApplicationTest
{
    [Fact]
    public void ProgressOfTwoDevicesIsCombined()
    {
        Open();
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null
            && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        var before = CoreModelLocator.CoreModel.Value;
        Progression.Complete("lesson/1-2?collection=module_1_1&lesson_number=2&module_number=1");
        Progression.Complete("karaoke/101/player/");
        Host.Step(5);
        var after = CoreModelLocator.CoreModel.Value;
        Assert.NotEqual(before.ProgressionData.CategoryLevelData, after.ProgressionData.CategoryLevelData);

        // The cloud contains the other device's progress and chests.
        CoreModelLocator.CoreModel.Swap(model => model with
        {
            ContentVisits = before.ContentVisits,
            DailyChallengeData = before.DailyChallengeData with { IsCompleted = true },
            ProgressionData = model.ProgressionData with
            {
                CategoryLevelData = before.ProgressionData.CategoryLevelData,
            },
        });
        TirroLogic.Instance!.ProfileLoaded.Raise();
        Host.Step(5);
        Assert.Equal(
            after.ProgressionData.CategoryLevelData,
            CoreModelLocator.CoreModel.Value.ProgressionData.CategoryLevelData);
        Assert.True(CoreModelLocator.CoreModel.Value.ContentVisits.HasLessonCompleted("module_1_1", 2));
        Assert.False(CoreModelLocator.CoreModel.Value.DailyChallengeData.IsCompleted);
    }
}
