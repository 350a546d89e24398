/*
 * Checks all four cases of LogicNotNull, each starting from the opposite of the expected State, so
 * that an input without effect fails the test.
 */
using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class LogicTests : StageTest
{
    [Theory]
    [InlineData(false, "there", false)]
    [InlineData(false, null, true)]
    [InlineData(true, "there", true)]
    [InlineData(true, null, false)]
    public void AMissingValueIsHighUnlessInverted(bool invert, string? data, bool state)
    {
        LogicNotNull judge = new() { Invert = invert, State = !state };
        judge.OnInput(data);
        Assert.Equal(state, judge.State);
    }
}
