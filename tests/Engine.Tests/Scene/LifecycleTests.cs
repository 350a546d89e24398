/*
 * Checks the order of life steps, and what happens when steps change, destroy or fail in the
 * middle of it. Witness components write each step into _events and can run an action during their
 * wake or disable step. TakeEvents returns the events since the last call, so a test can drop
 * those of its setup and compare the rest exactly, order included.
 */
namespace Engine.Tests;

public sealed class LifecycleTests : StageTest
{
    /// <summary>
    /// Shared with the witnesses, which add to this very list; it has to be emptied rather than
    /// replaced.
    /// </summary>
    private readonly List<string> _events = [];

    [Fact]
    public void ATreeWakesBeforeItIsEnabledAndStarted()
    {
        Host.Stage.Scenes.Load("Test", new SceneObject("a")
        {
            new Witness("a1", _events), new Witness("a2", _events) { Enabled = false },
            new SceneObject("b") { new Witness("b", _events) },
            new SceneObject("c", active: false) { new Witness("never", _events) },
        });
        Assert.Equal(["a1 wake", "a2 wake", "b wake", "a1 enable", "b enable"], TakeEvents());

        Host.Step();
        Assert.Equal(["a1 start", "b start", "a1 update", "b update"], TakeEvents());
    }

    [Fact]
    public void ADestroyedObjectRunsItsLastStepsAtTheEndOfTheFrame()
    {
        var witness = new Witness("child", _events);
        var parent = new SceneObject("parent") { new SceneObject("child") { witness } };
        Host.Stage.Scenes.Load("Test", parent);
        Host.Step();
        // Called for its effect: the events up to here are dropped.
        TakeEvents();

        witness.Object.Destroy();
        Assert.Empty(parent.Children);
        Assert.True(witness.IsAlive());
        Assert.Same(parent, witness.Object.Parent);

        Host.Step();
        Assert.Equal(["child disable", "child destroy"], TakeEvents());
        Assert.False(witness.IsAlive());
    }

    [Fact]
    public void ChangesInAWakeStepApplyBeforeTheEnableSteps()
    {
        Witness off = new("off", _events), other = new("other", _events) { Enabled = false };
        Witness again = new("again", _events), doomed = new("doomed", _events);
        off.InWake = () => off.Enabled = false;
        again.InWake = () =>
        {
            // A component is enabled after its own wake step, and before the other one wakes.
            again.Enabled = false;
            // Switching off and on again within the wake step must still lead to a single enable
            // step, which comes after the remaining wake steps.
            again.Enabled = other.Enabled = true;
        };
        // Destroyed before it was enabled, this one gets no enable, start, update or disable step,
        // just its destroy step at the end of the frame.
        doomed.InWake = () => doomed.Object.Destroy();
        Host.Stage.Scenes.Load("Test", new SceneObject("a")
        {
            off, again, other, new SceneObject("doomed") { doomed },
        });
        Host.Step();
        Assert.Equal(
        [
            "off wake", "again wake", "other wake", "doomed wake", "again enable", "other enable", "again start",
            "other start", "again update", "other update", "doomed destroy",
        ], TakeEvents());
    }

    [Fact]
    public void DestroyingAComponentStopsItsRoutines()
    {
        Witness witness = new("left", _events);
        Show(new SceneObject("owner") { witness });
        var steps = 0;
        witness.StartRoutine(Count());
        TakeEvents();
        // Records that the component already counts as inactive while its disable step runs.
        witness.InDisable = () => _events.Add($"on: {witness.ActiveAndEnabled}");
        witness.Destroy();
        // A second call must not run the last steps twice.
        witness.Destroy();
        Host.Step(2);
        Assert.Equal(["left disable", "on: False", "left destroy"], TakeEvents());
        // A count of 1 means that the routine reached its first yield and was not resumed in the
        // two frames after the destruction.
        Assert.Equal((1, false), (steps, witness.IsAlive()));

        IEnumerator<Wait> Count()
        {
            while (true)
            {
                steps++;
                yield return Wait.NextFrame;
            }
        }
    }

    [Fact]
    public void AFailingStepDoesNotAffectOthers()
    {
        Witness broken = new("broken", _events) { InWake = () => throw new FormatException("in wake") };
        Show(new SceneObject("broken") { broken, new Witness("next", _events) });
        // Runs the last steps without waiting for a frame, and all disable steps come before the
        // first destroy step.
        broken.Object.DestroyNow();
        Assert.Equal(
        [
            "broken wake", "next wake", "broken enable", "next enable", "broken start", "next start", "broken update",
            "next update", "broken disable", "next disable", "broken destroy", "next destroy",
        ], TakeEvents());
        // The exception is logged once with the object's path, and the failing component still
        // goes through its later steps.
        Assert.Contains("/Page/broken", Assert.Single(TakeExceptions()).Text);
    }

    [Fact]
    public void ObjectsAddedToADestroyedTreeNeverWake()
    {
        SceneObject tree = new("tree");
        Show(tree);
        tree.Destroy();
        // The tree is marked for destruction but not yet swept, so a late child must be removed
        // with it without waking.
        tree.Add(new SceneObject("late") { new Witness("late", _events) });
        Host.Step();
        SceneObject after = new("after") { new Witness("after", _events) };
        tree.Add(after);
        // After the sweep, an object added to the dead tree does not exist from then on either.
        Assert.False(after.Exists);

        var scene = Host.Stage.Scenes.Load("Ending");
        scene.Add(new SceneObject("last")
        {
            new Witness("last", [])
            {
                // Adds a new root while the scene is being unloaded. The outer witness writes to a
                // list of its own, so anything in _events would come from the added one.
                InDisable = () => scene.Add(new SceneObject("more") { new Witness("more", _events) }),
            },
        });
        Host.Stage.Scenes.Unload(scene);
        Assert.Empty(scene.Roots);
        Assert.Empty(TakeEvents());
    }

    private List<string> TakeEvents()
    {
        // Copied before clearing, since the caller would otherwise hold the emptied list.
        List<string> taken = [.. _events];
        _events.Clear();
        return taken;
    }

    private sealed class Witness(string name, List<string> heard) : Behaviour
    {
        public Action? InWake { get; set; }
        public Action? InDisable { get; set; }

        protected internal override void WakeStep()
        {
            // Recorded before the action runs, so a step whose action throws still appears in the
            // list.
            heard.Add($"{name} wake");
            InWake?.Invoke();
        }

        protected internal override void EnableStep() => heard.Add($"{name} enable");
        protected internal override void StartStep() => heard.Add($"{name} start");
        protected internal override void UpdateStep() => heard.Add($"{name} update");

        protected internal override void DisableStep()
        {
            heard.Add($"{name} disable");
            InDisable?.Invoke();
        }

        protected internal override void DestroyStep() => heard.Add($"{name} destroy");
    }
}
