/*
 * Steps a popup through its delayed entrance, then swaps its dialog for the melody.
 */
using Tirro.EarTraining;

namespace Spare.Tests;

public sealed class MelodyPopupTests : StageTest
{
    [Fact]
    public void ThePanelSlidesInAfterItsDelay()
    {
        SceneObject dialog = new("Dialog") { RectNode.Fill() },
            melody = new("Melody", active: false) { RectNode.Fill() };
        MelodyPopup popup = new(dialog, melody) { AppearDelay = 1 };
        RectNode panel = new() { Position = new(0, 40), SizeDelta = new(200, 120) };
        Show(new SceneObject("Panel") { panel, popup, dialog, melody });
        Host.Step(30);
        // During the delay the panel waits at -180, which is its resting place of 40 less its
        // height of 120 and another 100.
        Assert.Equal(40 - 120 - 100, panel.Position.Y);
        Host.Step(100);
        Assert.Equal(40, panel.Position.Y, 0.01f);
        popup.ShowMelody();
        Assert.Equal((false, true), (dialog.Active, melody.Active));
    }
}
