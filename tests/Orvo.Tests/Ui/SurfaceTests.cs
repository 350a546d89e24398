using Orvo.UI;

namespace Orvo.Tests.Ui;

/// Sheets, overlays and the report of a popup's end.
public sealed class SurfaceTests : StageTest
{
    private readonly List<string> _heard = [];

    private sealed class Panel : Sheet;

    private sealed class Data(string id, Action confirmed) : Sheet.ISheetData
    {
        public string SheetId { get; set; } = id;

        public Action? OnConfirm => confirmed;

        public Action? OnClose => null;
    }

    [Fact]
    public void OneSheetShowsAtATime()
    {
        Panel songs = new(), tempo = new();
        SheetManager manager = new() { Sheets = [new("songs", songs), new("tempo", tempo)] };
        Show(
            new SceneObject("Songs") { songs }, new SceneObject("Tempo") { tempo },
            new SceneObject("Sheets") { manager });
        manager.ShowSheet(new Data("songs", () => _heard.Add("songs")));
        manager.ShowSheet(new Data("tempo", () => _heard.Add("tempo")));
        Assert.Equal((true, false), (songs.Object.Active, tempo.Object.Active));
        Assert.Single(Host.Log, line => line.Text.Contains("trying to show while already showing Songs"));
        songs.OnConfirmButtonTap();
        manager.ShowSheet(new Data("tempo", () => _heard.Add("tempo")));
        Assert.Equal((false, true), (songs.Object.Active, tempo.Object.Active));
        tempo.OnCloseButtonTap();
        Assert.Equal(["songs"], _heard);
    }

    [Fact]
    public void AnOverlayOffersWhatCanBeDone()
    {
        SceneObject container = new("Overlays") { RectNode.Fill() };
        Show(container, new SceneObject("Manager")
        {
            new OverlayManager { OverlayTemplate = MakeOverlay, OverlayDisplayContainer = container },
        });
        OverlayManager.ShowOverlay("Saved", allowClose: true);
        OverlayManager.ShowOverlay("Lost", "Again", () => _heard.Add("again"));
        Host.Step(30);
        var (saved, lost) = (container.Children[0], container.Children[1]);
        Assert.Equal((false, true), (saved.Find("Confirm")!.Active, saved.Find("Close")!.Active));
        Assert.Equal((true, false), (lost.Find("Confirm")!.Active, lost.Find("Close")!.Active));
        lost.Find("Confirm")!.Get<Button>()!.Clicked.Raise();
        Host.Step(30);
        Assert.Equal(["again"], _heard);
        Assert.Equal(saved, Assert.Single(container.Children));
    }

    [Fact]
    public void WhatAPopupEndedWithIsToldWithItsName()
    {
        PopupResultAdapter adapter = new()
        {
            PopupIdObjectName = "Id", OnPopupIdAndResult = { (result, popup) => _heard.Add($"{popup}:{result}") },
        };
        Dismissible answered = new();
        answered.Dismiss("ok");
        adapter.OnPopupDismissed(new("Plain"));
        adapter.OnPopupDismissed(new("Open") { new SceneObject("Content") { new Dismissible() } });
        adapter.OnPopupDismissed(new("Frame")
        {
            answered,
            new SceneObject("Id") { new StringGeneratorBehaviour { PropertyList = [new("Name", () => "Streak")] } },
        });
        Assert.Equal(["Open:", "Streak:ok"], _heard);
    }

    private static SceneObject MakeOverlay()
    {
        TextLabel body = new(), confirm = new();
        Button yes = new(), close = new();
        SceneObject overlay = new("Overlay") { RectNode.Fill(), new Group() };
        SimpleAnimator animator = new() { AssetAnimationContainers = [overlay] };
        overlay.Add(new AssetAnimationConfiguration
        {
            Asset = overlay, Props = [new(PropertyType.Opacity) { DisappearDuration = 0.2f }],
        });
        overlay.Add(animator);
        overlay.Add(new SceneObject("Body") { body });
        overlay.Add(new SceneObject("Confirm") { yes, new SceneObject("Title") { confirm } });
        overlay.Add(new SceneObject("Close") { close });
        overlay.Add(new Overlay
        {
            BodyTextField = body, ConfirmButton = yes, ConfirmText = confirm, CloseButton = close,
            Animator = animator,
        });
        return overlay;
    }
}
