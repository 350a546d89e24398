using Orvo.UI.Visual;

namespace Orvo.Tests.Ui.Wiring;

public sealed class LogicTests : StageTest
{
    private readonly List<string> _events = [];

    [Theory]
    [InlineData("and", false, "low high low")]
    [InlineData("and", true, "high low high")]
    [InlineData("or", false, "low high")]
    [InlineData("or", true, "high low")]
    public void GatesCombineTheStatesOfTheirLatches(string kind, bool negate, string expected)
    {
        LogicCombinator gate = kind == "and"
            ? new LogicAnd { Negate = negate, OnHigh = { _ => _events.Add("high") }, OnLow = { _ => _events.Add("low") } }
            : new LogicOr { Negate = negate, OnHigh = { _ => _events.Add("high") }, OnLow = { _ => _events.Add("low") } };
        LogicLatch[] latches = [Latch(), Latch()];
        latches[0].State = false;
        latches[0].State = false;
        latches[0].State = true;
        latches[1].State = true;
        latches[1].State = false;
        Assert.Equal(expected, string.Join(' ', _events));

        LogicLatch Latch() => new() { OnHigh = { gate.SetHigh }, OnLow = { gate.SetLow } };
    }

    [Fact]
    public void ACounterReportsItsSign()
    {
        LogicCounter counter = new()
        {
            Value = 1,
            OnCounterIsPositive = { () => _events.Add("+") }, OnCounterIsNotPositive = { () => _events.Add("-") },
            OnCounterUpdate = { value => _events.Add($"{value}") },
        };
        Show(new SceneObject("Counter") { counter });
        counter.Add(0);
        counter.Add(-1);
        counter.Multiply(3);
        counter.Set(-2);
        counter.Multiply(-1);
        Assert.Equal("+ 1 + 0 - -2 + 2", string.Join(' ', _events));
        Assert.Equal((1, 0, -1), (counter.Compare(1), counter.Compare(2), counter.Compare(3)));
    }
}
