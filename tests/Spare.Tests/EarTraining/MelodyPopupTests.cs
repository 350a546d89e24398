using Tirro.EarTraining;

namespace Spare.Tests;

public sealed class MelodyPopupTests : StageTest
{
    [Fact]
    public void ThePanelWaitsBelowAndComesToRestWhereItWasPut()
    {
        SceneObject dialog = new("Dialog") { RectNode.Fill() },
            melody = new("Melody", active: false) { RectNode.Fill() };
        MelodyPopup popup = new(dialog, melody) { AppearDelay = 1 };
        RectNode place = new() { Position = new(0, 40), SizeDelta = new(200, 120) };
        Show(new SceneObject("Panel") { place, popup, dialog, melody });
        Host.Step(30);
        Assert.Equal(40 - 120 - 100, place.Position.Y);
        Host.Step(100);
        Assert.Equal(40, place.Position.Y, 0.01f);
        popup.ShowMelody();
        Assert.Equal((false, true), (dialog.Active, melody.Active));
    }
}
