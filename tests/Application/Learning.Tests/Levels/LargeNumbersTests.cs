/*
 * Checks that very large star and level numbers still fit their labels. The test opens the
 * progress page with a model at level 294 in the four categories, then shows a progress toast
 * directly. AssertOneLine measures the label in both places.
 */
using Tirro.Levels;
using Tirro.Model;

namespace Learning.Tests;

/// <summary>A learner with years of progress.</summary>
public sealed class LargeNumbersTests : ApplicationTest
{
    [Fact]
    public void LargeNumbersOfStarsAndLevelsFitOnOneLine()
    {
        Open("profile/", static model => model with
        {
            // The banner would wait for the end of the explanation.
            TirrookeData = model.TirrookeData with { ProfileTutorialShown = true },
            ProgressionData = model.ProgressionData with
            {
                CategoryLevelData = new(294, 294, 99_000, 294, 294, 99_000, 294, 294, 99_000, 294, 294, 99_000),
            },
        });
        Host.Step(60);
        // 1172 is 4 × 293: the level that each category starts with brings no star.
        AssertOneLine(Host.Find("Stars"), "1172");
        Host.Find("Progress toast").Get<ProgressionToast>()!.ShowToast(new(
            ProgressionCategory.Chords, new(294, 99_000, 0, 1_000), new(294, 99_500, 500, 1_000)));
        AssertOneLine(Host.WaitFor("Gain").Find("Level")!, "LVL:294");
    }

    private static void AssertOneLine(SceneObject place, string text)
    {
        var label = place.GetBelow<TextLabel>()!;
        Assert.Equal((text, 1), (label.Text, label.Layout.LineCount));
        // The tolerance of 0.1 absorbs rounding in the layout.
        Assert.True(label.Layout.Width <= label.Rect.Width + 0.1f);
    }
}
