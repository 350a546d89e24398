/*
 * Checks the order of life steps on a bare HeadlessHost. Each Witness writes its name and step
 * into the shared list _heard, which is compared after loading a scene, after a frame and after a
 * destruction.
 */
namespace Engine.Tests;

public sealed class LifeTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _heard = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ATreeWakesWholeBeforeItIsEnabledAndStartsWithTheNextFrame()
    {
        _host.Stage.Scenes.Load("Test", new SceneObject("a")
        {
            new Witness("a1", _heard), new Witness("a2", _heard) { Enabled = false },
            new SceneObject("b") { new Witness("b", _heard) },
            new SceneObject("c", active: false) { new Witness("never", _heard) },
        });
        // Loading runs these steps at once, without a frame. A disabled component still wakes but
        // is not enabled, while one on an inactive object does not even wake.
        Assert.Equal(["a1 wake", "a2 wake", "b wake", "a1 enable", "b enable"], _heard);

        _heard.Clear();
        _host.Step();
        // All start steps come before the first update, within the same frame.
        Assert.Equal(["a1 start", "b start", "a1 update", "b update"], _heard);
    }

    [Fact]
    public void ADestroyedObjectLeavesTheTreeAtOnceAndRunsItsLastStepsInTheSweep()
    {
        var witness = new Witness("child", _heard);
        var parent = new SceneObject("parent") { new SceneObject("child") { witness } };
        _host.Stage.Scenes.Load("Test", parent);
        _host.Step();
        // Drops the events of loading and of the first frame, so that the last steps stand alone.
        _heard.Clear();

        witness.Object.Destroy();
        Assert.Empty(parent.Children);
        // Between Destroy and the next step, the component still counts as alive and its object
        // still knows its parent, although the parent no longer lists it.
        Assert.True(witness.IsAlive());
        Assert.Same(parent, witness.Object.Parent);

        _host.Step();
        Assert.Equal(["child disable", "child destroy"], _heard);
        Assert.False(witness.IsAlive());
    }

    private sealed class Witness(string name, List<string> heard) : Behaviour
    {
        protected internal override void WakeStep() => heard.Add($"{name} wake");
        protected internal override void EnableStep() => heard.Add($"{name} enable");
        protected internal override void StartStep() => heard.Add($"{name} start");
        protected internal override void UpdateStep() => heard.Add($"{name} update");
        protected internal override void DisableStep() => heard.Add($"{name} disable");
        protected internal override void DestroyStep() => heard.Add($"{name} destroy");
    }
}
