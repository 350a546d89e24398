/*
 * Checks how writes through cursors change the immutable model. Resets are collected until
 * ApplyUpdateBatch, which then replaces the objects on the path to a changed value and shares all
 * others checked here with the former model.
 */
using Tirro.Model;

namespace Tirro.Tests;

/// <summary>The learner's model with its owner, locator and cursors.</summary>
public sealed class CoreModelTests : StageTest
{
    [Fact]
    public void AWriteReplacesOnlyThePathToTheValue()
    {
        MutableObservable<TirroModel> model = new(new());
        var before = model.Value;
        List<int> values = [];
        var level = model.CursorProgressionData().CursorUkuleleLevelData().CursorUkeLevel();
        level.Subscribe(values.Add, ObservableSubscription.Cold);

        // Both values are already stored, so the batch must leave the same model in place and not
        // notify the subscriber.
        level.Reset(0);
        model.CursorProgressionData().CursorDailyGoalsStarted().Reset(false);
        MutableObservable.ApplyUpdateBatch();
        Assert.Same(before, model.Value);

        level.Reset(3);
        model.MySongDataCursor().CursorHiddenSongs().Reset([]);
        MutableObservable.ApplyUpdateBatch();
        var after = model.Value;
        // Only the real change arrives; the subscription didn't report the initial 0.
        Assert.Equal([3], values);
        Assert.Equal(0, before.ProgressionData.UkuleleLevelData.UkeLevel);
        Assert.Same(before.ProgressionData.CategoryLevelData, after.ProgressionData.CategoryLevelData);
        Assert.Same(before.MySongs.Favourites, after.MySongs.Favourites);
        Assert.NotSame(before.MySongs, after.MySongs);
        Assert.Same(before.EarTrainingProgress, after.EarTrainingProgress);
    }
}
