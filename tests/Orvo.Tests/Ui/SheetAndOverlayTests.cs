/*
 * Covers the sheet manager, which shows one sheet at a time, and the overlays, which can be
 * stacked. Both tests act through the buttons, the first by calling the tap handlers and the
 * second by clicking on the screen, and compare the callbacks logged in _events.
 */
using Tirro.UI;

namespace Orvo.Tests.Ui;

/// <summary>Sheets and overlays above a page.</summary>
public sealed class SheetAndOverlayTests : StageTest
{
    private readonly List<string> _events = [];

    private sealed class Panel : Sheet;

    private sealed class Data(string id, Action confirmed) : Sheet.ISheetData
    {
        public string SheetId { get; set; } = id;

        public Action? OnConfirm => confirmed;

        /// <summary>
        /// Null makes the close button run without a callback, so closing adds nothing to the log.
        /// </summary>
        public Action? OnClose => null;
    }

    [Fact]
    public void ShowsOneSheetAtATime()
    {
        Panel songs = new(), tempo = new();
        SheetManager manager = new() { Sheets = [new("songs", songs), new("tempo", tempo)] };
        Show(
            new SceneObject("Songs") { songs }, new SceneObject("Tempo") { tempo },
            new SceneObject("Sheets") { manager });
        manager.ShowSheet(new Data("songs", () => _events.Add("songs")));
        // Refused with a log line and not queued, which is why "tempo" is requested again after
        // "songs" is confirmed.
        manager.ShowSheet(new Data("tempo", () => _events.Add("tempo")));
        Assert.Equal((true, false), (songs.Object.Active, tempo.Object.Active));
        Assert.Single(Host.Log, line => line.Text.Contains("trying to show while already showing Songs"));
        songs.OnConfirmButtonTap();
        manager.ShowSheet(new Data("tempo", () => _events.Add("tempo")));
        Assert.Equal((false, true), (songs.Object.Active, tempo.Object.Active));
        tempo.OnCloseButtonTap();
        Assert.Equal(["songs"], _events);
    }

    [Fact]
    public void AnOverlayShowsItsButtons()
    {
        Show();
        Host.Stage.Scenes.Load("Overlays", OverlayLayer.Build());
        Host.Step(2);
        OverlayManager.ShowOverlay("Saved", allowClose: true);
        OverlayManager.ShowOverlay("Lost", "Again", () => _events.Add("again"));
        Host.Step(30);
        var shown = Host.Stage.Scenes.FindAll<Overlay>();
        // Each pair is confirm, then close. "Saved" has no action and may be closed; "Lost" has an
        // action and offers no close button.
        Assert.Equal(
            [(false, true), (true, false)],
            shown.Select(static overlay => (overlay.ConfirmButton.Object.Active, overlay.CloseButton.Object.Active)));
        // Each overlay goes through its one button, and the frames after each click give it time
        // to disappear.
        Host.Click(shown[1].ConfirmButton.Rect.WorldMiddle);
        Host.Step(30);
        Assert.Equal(["again"], _events);
        Host.Click(shown[0].CloseButton.Rect.WorldMiddle);
        Host.Step(30);
        Assert.Empty(Host.Stage.Scenes.FindAll<Overlay>());
    }
}
