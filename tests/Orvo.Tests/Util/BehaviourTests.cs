namespace Orvo.Tests.Util;

public sealed class BehaviourTests : StageTest
{
    private readonly List<string> _events = [];

    private sealed class Single : SingletonPromiseBehaviour<Single>
    {
        public static Single? Registered => RegisteredInstance;
        public int Woken { get; private set; }
        protected override void OnAwake() => Woken++;
    }

    private sealed class Listener(Observable<int> source, List<string> heard) : LifecycleBehaviour
    {
        protected override void StartStep()
        {
            SubscribeWhileEnabled(source, v => heard.Add($"while {v}"));
            SubscribeUntilDisable(source, v => heard.Add($"until {v}"), ObservableSubscription.Cold);
            InvokeOnceOnEnable(() => heard.Add("once"));
        }

        protected override void OnEnterBackground() => heard.Add("background");

        protected override void OnEnterForeground() => heard.Add("foreground");
    }

    [Fact]
    public void ASecondSingletonDestroysItself()
    {
        Single first = new(), second = new();
        var ready = Single.ReadyPromise;
        Show(new SceneObject("first") { first }, new SceneObject("second") { second });
        Assert.Equal((1, 0), (first.Woken, second.Woken));
        Assert.True(first.IsAlive() && !second.IsAlive());
        Assert.Same(first, ready.Value);
        Assert.Null(first.Object.Parent);
        Host.Stage.Scenes.Unload(Host.Stage.Scenes.Active);
        Assert.True(first.IsAlive());
        first.Object.DestroyNow();
        Assert.Null(Single.Registered);
    }

    [Fact]
    public void SubscriptionsEndWithTheirStep()
    {
        Observable<int> source = new(1);
        Listener listener = new(source, _events);
        Show(new SceneObject("listener") { listener });
        source.Value = 2;
        listener.Enabled = false;
        source.Value = 3;
        listener.Enabled = true;
        source.Value = 4;
        listener.Object.DestroyNow();
        source.Value = 5;
        Assert.Equal(["while 1", "while 2", "until 2", "once", "while 3", "while 4"], _events);
        Assert.Null(source.OnValueChanged);
    }

    [Fact]
    public void ReportsBackgroundAndForegroundOnce()
    {
        Show(new SceneObject("listener") { new Listener(new(), _events) });
        _events.Clear();
        Host.Stage.NotifyPause(true);
        Host.Stage.NotifyPause(true);
        Host.Stage.NotifyPause(false);
        Host.Stage.Quit();
        Host.Stage.NotifyPause(true);
        Assert.Equal(["background", "foreground"], _events);
    }
}
