/*
 * Checks how a SceneEvent calls its listeners and how it binds to members of scene objects by
 * name. Both tests log calls in _events, so one comparison shows which listeners ran and in what
 * order. The binding test hands that same list to its Target as Heard.
 */
namespace Engine.Tests;

public sealed class SceneEventTests : StageTest
{
    private readonly List<string> _events = [];

    [Fact]
    public void RaisesListenersInOrderAndThrowsTheFirstError()
    {
        SceneEvent told = [() => _events.Add("binding")];
        told.AddListener(Once);
        told.AddListener(() => throw new FormatException("first"));
        told.AddListener(() => throw new FormatException("second"));
        told.AddListener(() => _events.Add("last"));
        // Raise carries on after a listener throws: "last" still runs, the first error leaves
        // Raise, and the second is found through TakeExceptions.
        Assert.Equal("first", Assert.Throws<FormatException>(told.Raise).Message);
        Assert.Equal(["binding", "once", "last"], _events);
        Assert.Contains("second", Assert.Single(TakeExceptions()).Text);

        // The listener from the collection expression survives this call; those added with
        // AddListener go.
        told.RemoveAllListeners();
        told.Raise();
        Assert.Equal(["binding", "once", "last", "binding"], _events);

        // Changes the listeners while Raise is running. What it adds has to wait for a later
        // Raise, so "too late" is missing from the log.
        void Once()
        {
            _events.Add("once");
            told.RemoveListener(Once);
            told.AddListener(() => _events.Add("too late"));
        }
    }

    [Fact]
    public void BindsPublicMembersByName()
    {
        Target target = new() { Heard = _events };
        SceneEvent<int> chosen = [];
        // Bind refuses a target whose component type has no registered name yet.
        Assert.Throws<ArgumentException>(() => chosen.Bind(target, "Choose"));
        ComponentNames.Add<Target>("target");
        Assert.Equal(typeof(Target), ComponentNames.Find("target"));
        SceneObject shown = new("shown", active: false) { target };
        Show(shown);

        // Without a value, the method receives the event's own argument, here 3. A text such as
        // "7" is converted to the parameter's type.
        chosen.Bind(target, "Choose");
        chosen.Bind(target, "Choose", "7");
        chosen.Bind(target, "Ping");
        chosen.Bind(target, "Enabled", "false");
        chosen.Bind(shown, "Active", true);
        Assert.Throws<ArgumentException>(() => chosen.Bind(target, "Hidden"));
        Assert.Throws<ArgumentException>(() => chosen.Bind(target, "Ping", 5));
        Assert.Throws<FormatException>(() => chosen.Bind(target, "Choose", "seven"));
        chosen.Raise(3);
        Assert.Equal(["3", "7", "ping"], _events);
        Assert.Equal((false, true), (target.Enabled, shown.ActiveInTree));

        shown.Call("Say", "hello");
        // Bindings to a destroyed component stay silent, so the second Raise adds nothing after
        // "hello".
        target.Destroy();
        chosen.Raise(3);
        Assert.Equal(["3", "7", "ping", "hello"], _events);
    }

    private sealed class Target : Component
    {
        public List<string> Heard { get; init; } = [];
        public void Choose(int what) => Heard.Add($"{what}");
        public void Say(string what) => Heard.Add(what);
        public void Ping() => Heard.Add("ping");
        internal void Hidden() => Heard.Add("hidden");
    }
}
