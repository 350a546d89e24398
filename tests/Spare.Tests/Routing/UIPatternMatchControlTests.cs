/*
 * Checks that a control shows one of two objects, depending on whether a text matches a pattern.
 * "home/songs" contains "home/" but is longer, so it counts as a match only when full matches are
 * not required.
 */
using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class UIPatternMatchControlTests : StageTest
{
    [Theory]
    [InlineData("home/", "home/", true, true)]
    [InlineData("home/songs", "home/", true, false)]
    [InlineData("home/songs", "home/", false, true)]
    public void ShowsTheTargetIfTheTextMatches(string text, string pattern, bool isFull, bool isShown)
    {
        SceneObject target = new("Target"), inverse = new("Inverse");
        UIPatternMatchControl control =
            new() { Match = pattern, RequireFullMatches = isFull, Target = target, InverseTarget = inverse };
        Show(new SceneObject("Control") { control });
        control.SetValue(text);
        Assert.Equal((isShown, !isShown), (target.Active, inverse.Active));
    }
}
