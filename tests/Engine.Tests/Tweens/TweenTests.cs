namespace Engine.Tests;

public sealed class TweenTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly RectNode _rect = new();
    private readonly List<string> _events = [];

    public TweenTests() => _host.Stage.Scenes.Load("Test", new SceneObject("moved") { _rect });

    public void Dispose() => _host.Dispose();

    private void Seconds(float seconds) => _host.Step((int)MathF.Round(seconds * 60));

    [Fact]
    public void ATweenStartsAtTheCurrentValueAndEndsAtItsTarget()
    {
        _rect.TweenPosition(new(100, 0), 1).After(0.5f).Ease(Ease.Linear).Completed(() => _events.Add("done"));
        _rect.Position = new(50, 0);
        Seconds(1 + 1 / 60f);
        Assert.Equal(75, _rect.Position.X, 1f);
        Seconds(1);
        Assert.Equal(new Vector2(100, 0), _rect.Position);
        Assert.Equal(["done"], _events);
    }

    [Fact]
    public void AFromTweenRunsFromItsValueToTheCurrentOne()
    {
        _rect.Position = new(10, 0);
        _rect.TweenPosition(new(90, 0), 0.5f).From();
        Assert.Equal(90, _rect.Position.X);
        Seconds(1);
        Assert.Equal(10, _rect.Position.X);
    }

    [Fact]
    public void ANewTweenReplacesTheOldOne()
    {
        _rect.TweenScale(5, 10).Completed(() => _events.Add("old done")).Killed(() => _events.Add("old killed"));
        Seconds(0.1f);
        _rect.TweenScale(2, 0.1f).Completed(() => _events.Add("new done")).Killed(() => _events.Add("new killed"));
        Seconds(1);
        Assert.Equal(new Vector2(2), _rect.Scale);
        Assert.Equal(["old killed", "new done"], _events);
    }

    [Fact]
    public void ATweenEndsWithItsTarget()
    {
        _rect.TweenRotation(360, 1).Killed(() => _events.Add("killed"));
        _rect.Object.DestroyNow();
        Seconds(0.1f);
        Assert.Equal(["killed"], _events);
    }

    [Fact]
    public void RunsASequenceInOrder()
    {
        var sequence = Walk();
        Seconds(1.5f);
        Assert.Equal(["a", "middle"], _events);
        sequence.Complete();
        Assert.Equal(["a", "middle", "b", "end"], _events);
        Assert.Equal(new Vector2(10, 20), _rect.Position);
    }

    [Theory]
    [InlineData(0f, 0f, 0f)]
    [InlineData(0.5f, 5f, 0f)]
    [InlineData(1.5f, 10f, 10f)]
    [InlineData(2f, 10f, 20f)]
    public void GoToAppliesTheStateOfAMoment(float moment, float x, float y)
    {
        var sequence = Walk();
        sequence.GoTo(moment);
        Assert.Equal(new Vector2(x, y), _rect.Position);
        sequence.GoTo(2);
        sequence.GoTo(moment);
        Assert.Equal(new Vector2(x, y), _rect.Position);
        Assert.Empty(_events);
    }

    [Fact]
    public void GoToAppliesStepsWithoutADuration()
    {
        _rect.Position = new(70, 0);
        var sequence = new Sequence()
            .Insert(0, _rect.TweenPosition(new(30, 0), 0))
            .Insert(0, _rect.TweenPosition(new(90, 0), 1));
        sequence.GoTo(0);
        Assert.Equal(30, _rect.Position.X);
        sequence.GoTo(1);
        sequence.GoTo(0);
        Assert.Equal(30, _rect.Position.X);
    }

    [Fact]
    public void ASequenceCanPlayBackwardsAndAgain()
    {
        var sequence = Walk();
        sequence.KeepAfterEnd().Rewound(() => _events.Add("back"));
        Seconds(3);
        _events.Clear();
        sequence.PlayBackwards();
        Seconds(3);
        Assert.Equal(Vector2.Zero, _rect.Position);
        Assert.Equal("back", _events[^1]);

        _events.Clear();
        sequence.Play();
        Seconds(3);
        Assert.Equal(new Vector2(10, 20), _rect.Position);
        Assert.Equal(["a", "middle", "b", "end"], _events);
    }

    [Theory]
    [InlineData(LoopKind.Restart, 2.5f, 50)]
    [InlineData(LoopKind.BackAndForth, 1.25f, 75)]
    [InlineData(LoopKind.Continue, 2.5f, 250)]
    public void RepeatsByTheKindOfLoop(LoopKind kind, float seconds, float expected)
    {
        _rect.TweenRotation(100, 1).Ease(Ease.Linear).Repeat(-1, kind);
        Seconds(seconds + 1 / 60f);
        Assert.Equal(expected, _rect.Rotation, 0.5f);
    }

    [Fact]
    public void RepeatsTheCallsOfASequence()
    {
        Walk().Repeat(2);
        Seconds(5);
        Assert.Equal(["a", "middle", "b", "a", "middle", "b", "end"], _events);
    }

    [Fact]
    public void PunchesAndShakesEndAtTheirStart()
    {
        _rect.Position = new(3, 4);
        _rect.PunchPosition(new(20, 0), 0.5f, elasticity: 0);
        _rect.ShakeRotation(15, 0.5f);
        var largest = 0f;
        var smallest = 3f;
        for (var i = 0; i < 40; i++)
        {
            _host.Step();
            largest = Math.Max(largest, _rect.Position.X);
            smallest = Math.Min(smallest, _rect.Position.X);
        }

        Assert.InRange(largest, 10, 23);
        Assert.Equal(3, smallest, 0.01f);
        Assert.Equal((new Vector2(3, 4), 0f), (_rect.Position, _rect.Rotation));
    }

    [Fact]
    public void EasingsStartAtZeroAndEndAtOne()
    {
        foreach (var ease in Enum.GetValues<Ease>())
            Assert.Equal((0f, 1f), (MathF.Round(ease.Evaluate(0), 4), MathF.Round(ease.Evaluate(1), 4)));
        Assert.Equal(0.125f, Ease.InCubic.Evaluate(0.5f), 4);
        Assert.Equal(0.875f, Ease.OutCubic.Evaluate(0.5f), 4);
        Assert.Equal(0.5f, Curve.Bezier(0.3f, 0.3f, 0.7f, 0.7f)(0.5f), 3);
    }

    /// <summary>Moves right by 10 in a second, then up by 20 in another.</summary>
    private Sequence Walk()
    {
        var sequence = new Sequence();
        sequence
            .Call(() => _events.Add("a"))
            .Append(_rect.TweenFloat(() => _rect.Position.X, x => _rect.Position = _rect.Position with { X = x }, 10, 1)
                .Ease(Ease.Linear))
            .Call(() => _events.Add("middle"))
            .Append(_rect.TweenFloat(() => _rect.Position.Y, y => _rect.Position = _rect.Position with { Y = y }, 20, 1)
                .Ease(Ease.Linear).Completed(() => _events.Add("b")))
            .Completed(() => _events.Add("end"));
        return sequence;
    }
}
