/*
 * Drives the popup queue through a simulated screen: opening order, dismissal, focus, scaling,
 * leaving the page and failed popups. The constructor lays a full-screen button behind everything
 * and loads the popup layer as its own scene. Tests enqueue popups, mostly through ShowQuestion or
 * ShowSheet, step frames so that they can open or close, and then click, drag or type. Recorded
 * answers and the click count of the button behind show whether input reached the popup or the
 * page.
 */
using Tirro.UI;

namespace Orvo.Tests.Ui;

public sealed class PopupTests : StageTest
{
    private readonly List<string> _answers = [];
    /// <summary>
    /// Counts clicks that get past the popup layer, so 1 after a closing tap means that the tap
    /// itself was swallowed and the next one wasn't.
    /// </summary>
    private int _clicksBehind;

    public PopupTests()
    {
        Show(new SceneObject("Behind")
        {
            RectNode.Fill(), new RoundedImage(), new Button { Clicked = { () => _clicksBehind++ } },
        });
        Host.Stage.Scenes.Load("Popups", PopupLayer.Build());
        Host.Step(2);
    }

    private static PopupManager Popups => PopupManager.Instance!;

    /// <summary>
    /// Queues a Yes/No question and returns a promise that follows the recording of the answer as
    /// "title:button". If a popup promise is given, the question waits for it, but the object it
    /// resolves to is dropped in favour of the one built here.
    /// </summary>
    private Promise ShowQuestion(string title, Promise<SceneObject>? popup = null)
    {
        Promise<ModalResult> answer = new();
        var made = ModalPopup.Build(PopupFrame.Medal("info"), title, "Some words.", answer, "Yes", "No");
        var asked = answer.Then(a => _answers.Add($"{title}:{a.buttonTitle}"));
        if (popup is null)
            Popups.Enqueue(made, answer.Then(static _ => { }));
        else
            Popups.Enqueue(popup.Then(_ => made), answer.Then(static _ => { }));
        return asked;
    }

    /// <summary>
    /// Single makes this fail if two open popups have a button of the same name, so it suits tests
    /// with one popup showing.
    /// </summary>
    private void Click(string name) =>
        Host.Click(Host.Stage.Scenes.FindAll<Button>().Single(b => b.Object.Name == name).Rect.WorldPosition);

    [Fact]
    public void PopupsOpenOneAfterTheOther()
    {
        ShowQuestion("a");
        ShowQuestion("b");
        var pending = PopupManager.WaitForPendingPopups;
        Host.Step(40);
        // Dismissibles and animators are counted together, so one entry rules out a second
        // dismissible as well as an animator left beside it after 40 frames.
        Assert.Single(
            Host.Stage.Scenes.FindAll<Dismissible>().Concat<object>(Host.Stage.Scenes.FindAll<SimpleAnimator>()));
        Click("No");
        Host.Step(60);
        Assert.Equal(["a:No"], _answers);
        // A click beside the popup.
        Host.Click(new Vector2(206, 20));
        Host.Step(60);
        // A tap outside also answers the question, but without a button title, hence "b:" with
        // nothing after the colon.
        Assert.Equal(["a:No", "b:"], _answers);
        Assert.Equal((false, true), (Popups.IsPopupOpen, pending.IsResolved));
        Host.Click(new Vector2(206, 20));
        Assert.Equal(1, _clicksBehind);
    }

    /// <summary>
    /// Shows a sheet whose answer is either its dismissal value or "page left", whichever comes
    /// first. GetOrAdd makes sure that the Dismissible exists before its promise is read.
    /// </summary>
    private static (SceneObject Sheet, Promise<string> Answer) ShowSheet()
    {
        var sheet = SheetFrame.Build(
            "Sheet", static _ => [new("Room") { new LayoutElement { Preferred = new(-1, 300) } }]);
        return (sheet, PopupManager.ShowAndAwait(
            sheet, PopupManager.ResolveOnPageLeft(sheet.GetOrAdd<Dismissible>().Dismissed, "page left")));
    }

    [Fact]
    public void LeavingThePageKeepsAnAnswerAlreadyGiven()
    {
        var (_, answer) = ShowSheet();
        Host.Step(40);
        Host.Click(new Vector2(206, 800));
        Host.Step(2);
        // Raised two frames after the tap above the sheet, when an answer exists but the closing
        // may still be under way.
        Popups.OnPageLeft.Raise();
        Assert.NotEqual("page left", answer.Value);
    }

    [Fact]
    public void ASheetFollowsADragAndClosesBeyondAThreshold()
    {
        var (sheet, answer) = ShowSheet();
        Host.Step(40);
        // Both drags use the same sheet, so the 200 drag also proves that it returned to 0 after
        // the 60 drag.
        foreach (var (distance, isGone) in new[] { (60, false), (200, true) })
        {
            Host.Press(new(206, 300));
            // The first 10 units start the drag and don't move the sheet: from 290 down to 230 it
            // is at -60, not -70.
            Host.MoveTo(new(206, 290));
            Host.Step();
            Host.MoveTo(new(206, 290 - distance));
            Host.Step(20);
            Assert.Equal(-distance, sheet.Rect.Position.Y, 1f);
            Host.Release(new(206, 290 - distance));
            Host.Step(40);
            Assert.Equal(isGone, answer.IsResolved);
        }
    }

    [Fact]
    public void APopupOpenedByAnAnswerPrecedesWaitingOnes()
    {
        // Enqueued while "b" is already waiting. Its button is named "Close", which "b" lacks, so
        // finding that name proves that the follow-up went first.
        ShowQuestion("a").Then(() => Popups.Enqueue(
            ModalPopup.Build(PopupFrame.Medal("info"), "asked for", "", new(), "Close"), isFollowUp: true));
        ShowQuestion("b");
        Host.Step(40);
        Click("Yes");
        Host.Step(60);
        Assert.Contains(Host.Stage.Scenes.FindAll<Button>(), static button => button.Object.Name == "Close");
    }

    [Fact]
    public void ThePageStaysDarkUntilTheNextPopupOpens()
    {
        var (sheet, answer) = ShowSheet();
        answer.Then(static _ => ShowSheet());
        Host.Step(40);
        var veil = Host.Find("Veil").Get<RoundedImage>()!;
        var alpha = veil.Colour.A;
        sheet.Get<Dismissible>()!.Dismiss("more");
        // Checks every frame, since a veil that fades out and in again between the two sheets
        // would look right at the end.
        for (var frame = 0; frame < 60; frame++)
        {
            Host.Step();
            Assert.Equal(alpha, veil.Colour.A);
        }
    }

    [Fact]
    public void ADoubleTapDoesNotCloseTheNewPopup()
    {
        ShowQuestion("a");
        Host.Step(3);
        // Three frames after the question was queued, a tap outside must be ignored; the same tap
        // closes the popup once 40 more have passed.
        Host.Click(new Vector2(206, 20));
        Host.Step(40);
        Assert.True(Popups.IsPopupOpen);
        Host.Click(new Vector2(206, 20));
        Host.Step(40);
        Assert.False(Popups.IsPopupOpen);
    }

    [Fact]
    public void APopupCanBeAnsweredOnce()
    {
        ShowQuestion("a");
        Host.Step(40);
        var others = 0;
        Host.Stage.Scenes.FindAll<Button>().Single(static b => b.Object.Name == "Yes").Clicked.AddListener(
            () => others++);
        Click("No");
        // No frame passes between the two clicks, so the "Yes" button still exists and the popup
        // itself has to refuse the second answer.
        Click("Yes");
        Assert.Equal((0, "a:No"), (others, _answers.Single()));
    }

    [Fact]
    public void LeavingThePageCancelsItsWaitingPopups()
    {
        ShowQuestion("a");
        Promise<ModalResult> answer = new();
        // "b" waits behind "a" and is tied to the page, so raising OnPageLeft answers it with
        // "left". "a" has no such tie and stays open until it is clicked.
        PopupManager.ShowAndAwait(
            ModalPopup.Build(PopupFrame.Medal("info"), "b", "", answer, "Yes"),
            PopupManager.ResolveOnPageLeft(answer, new(-1, "left")));
        Host.Step(40);
        Popups.OnPageLeft.Raise();
        Assert.Equal("left", answer.Value.buttonTitle);
        Click("Yes");
        Host.Step(30);
        Assert.Equal((false, "a:Yes"), (Popups.IsPopupOpen, _answers[^1]));
        Host.Click(new Vector2(206, 20));
        Assert.Equal(1, _clicksBehind);
    }

    [Fact]
    public void ClosingAPopupRestoresTheFocus()
    {
        Host.PressKey(Key.Tab);
        Host.Step();
        var below = Host.Stage.Keys.Focused;
        ShowQuestion("a");
        Host.Step(40);
        // The first Tab reaches "Yes" and the second "No", so Enter answers "a:No".
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Assert.Equal(["a:No"], _answers);
        // Needed because Assert.Same would also pass if nothing had been focused before and after.
        Assert.NotNull(below);
        Assert.Same(below, Host.Stage.Keys.Focused);
    }

    [Fact]
    public void WhatIsTypedBelowAPopupIsIgnored()
    {
        TextField field = new() { Label = new() };
        Show(new SceneObject("Field") { RectNode.Fill(), field, new SceneObject("Text") { field.Label } });
        field.Activate();
        ShowQuestion("a");
        Host.Step(40);
        Host.Type("x");
        Click("No");
        Host.Step(60);
        // Typed without focusing the field again, so it arrives just because closing the popup
        // gave the focus back.
        Host.Type("y");
        Assert.Equal("y", field.Text);
        // An answer opens a page with a field, and another popup follows.
        Host.Stage.Keys.Focus(Host.Find("Behind").Get<Button>());
        // The field asks for focus while "c" is next in the queue. The text must stay "y", so "c"
        // has to keep the keyboard from it.
        ShowQuestion("b").Then(field.Activate);
        ShowQuestion("c");
        Host.Step(40);
        Click("No");
        Host.Step(60);
        Host.Type("x");
        Assert.Equal("y", field.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void GoingBackClosesAPopupThatAllowsIt(bool fillsTheScreen)
    {
        // Going back closes the 300 by 200 popup but leaves the one that fills the screen open.
        SceneObject popup =
            new("Popup", active: false) { fillsTheScreen ? RectNode.Fill() : Anchored.Middle(300, 200) };
        Popups.Enqueue(popup);
        Host.Step(10);
        Popups.GoBack();
        Host.Step(10);
        Assert.Equal(fillsTheScreen, Popups.IsPopupOpen);
    }

    /// <summary>
    /// The card is 500 high and its picture rises 50 above it. At 892 it is centred, (892 - 500) /
    /// 2 = 196, and the picture ends at 696 + 50 = 746. At 600, centring would put the picture at
    /// the very top, so the card sits 12 lower, at 38. At 412 the 550 units don't fit and all
    /// shrinks, to a width of 215. The casts cut off fractions. The height before the resize must
    /// not matter.
    /// </summary>
    [Theory]
    [InlineData(892, 892, 300, 196, 746)]
    [InlineData(412, 412, 215, 8, 403)]
    [InlineData(892, 412, 215, 8, 403)]
    [InlineData(412, 892, 300, 196, 746)]
    [InlineData(892, 600, 300, 38, 588)]
    public void APopupIsScaledToFitALowWindow(int before, int height, int width, int bottom, int top)
    {
        Host.Resize(412, before);
        SceneObject popup = new("Popup", active: false)
        {
            Anchored.Middle(300, 500), new SceneObject("Picture") { Anchored.Top(100, -50) },
        };
        Popups.Enqueue(popup);
        Host.Step(5);
        Host.Resize(412, height);
        Host.Step(5);
        var (card, picture) = (popup.Rect.WorldCorners(), popup.Children[0].Rect.WorldCorners());
        Assert.Equal((width, bottom, top), ((int)(card[2].X - card[0].X), (int)card[0].Y, (int)picture[2].Y));
    }

    [Fact]
    public void DestroyingAPopupOpensTheNext()
    {
        Dismissible ending = new();
        var lost = ModalPopup.Build(PopupFrame.Medal("info"), "Lost", "Some words.", new()).With(ending);
        // Nothing answers or dismisses this popup in the test, so destroying it is what has to
        // free the queue for "next".
        Popups.Enqueue(lost, ending.Dismissed.Then(static _ => { }));
        ShowQuestion("next");
        Host.Step(40);
        lost.Destroy();
        Host.Step(40);
        Click("Yes");
        Host.Step(40);
        Assert.Equal((false, "next:Yes"), (Popups.IsPopupOpen, Assert.Single(_answers)));
    }

    [Fact]
    public void ATapOutsideClosesAPopupWithoutAnswers()
    {
        SceneObject popup = new("Popup", active: false) { Anchored.Middle(300, 200) };
        // The completion promise is rejected before the popup opens. That must neither keep it
        // from showing nor close it; the tap does.
        Popups.Enqueue(popup, Promise.Rejected(new InvalidOperationException("It has no buttons.")));
        Host.Step(10);
        Assert.True(popup.ActiveInTree);
        Host.Click(new Vector2(206, 20));
        Host.Step(10);
        Assert.False(Popups.IsPopupOpen);
    }

    [Fact]
    public void LogsAFailedPopupButNotACancelledOne()
    {
        List<string> spinner = [];
        Popups.ShowSpinner.AddListener(() => spinner.Add("on"));
        Popups.HideSpinner.AddListener(() => spinner.Add("off"));
        Promise<SceneObject> broken = new(), withdrawn = new();
        Popups.Enqueue(broken);
        Popups.Enqueue(withdrawn);
        // No frame is stepped here: the spinner turns off for the broken popup and on again for
        // the withdrawn one directly within the calls.
        broken.Reject(new IOException("Gone."));
        withdrawn.Reject(new PopupManager.CancelException());
        Assert.Equal(["on", "off", "on", "off"], spinner);
        Assert.Single(Host.Log, l => l.Text.StartsWith("PopupManager, error showing popup: "));
        Assert.False(Popups.IsPopupOpen);
    }

    [Fact]
    public void RandomTapsNeverBlockTheInterface()
    {
        // The fixed seed repeats the same taps on each run, so a failing round can be reproduced.
        Random random = new(5);
        for (var round = 0; round < 60; round++)
        {
            List<Promise<SceneObject>> slow = [];
            for (var i = random.Next(1, 5); i > 0; i--)
            {
                // About a third of the one to four questions wait for a popup promise that is
                // settled later, in the middle of the tapping or after it.
                if (random.Next(3) == 0)
                    ShowQuestion($"{round}", slow.Also(new Promise<SceneObject>()));
                else
                    ShowQuestion($"{round}");
            }

            for (var i = 0; i < 12; i++)
            {
                Host.Click(new Vector2(random.Next(412), random.Next(892)));
                Host.Step(random.Next(12));
                if (slow.Count > 0 && random.Next(3) == 0)
                    Settle(slow, random);
            }

            while (slow.Count > 0)
                Settle(slow, random);
            // Slow popups are settled by now, so taps near the edge can close what is left. The
            // limit of 50 turns a blocked queue into a failed assertion instead of an endless
            // loop.
            for (var i = 0; i < 50 && Popups.IsPopupOpen; i++)
            {
                Host.Step(40);
                Host.Click(new Vector2(206, 5));
            }

            Host.Step(60);
            Assert.False(Popups.IsPopupOpen);
            // Random taps may have hit the button between popups, so counting starts again before
            // the final check.
            _clicksBehind = 0;
            Host.Click(new Vector2(206, 5));
            Assert.Equal(1, _clicksBehind);
        }
    }

    /// <summary>
    /// Settles the oldest promise. One in four is cancelled, so its question is never shown; the
    /// others resolve to an empty object that ShowQuestion ignores.
    /// </summary>
    private static void Settle(List<Promise<SceneObject>> slow, Random random)
    {
        var promise = slow[0];
        slow.RemoveAt(0);
        if (random.Next(4) == 0)
            promise.Reject(new PopupManager.CancelException());
        else
            promise.Resolve(new SceneObject());
    }
}

internal static class ListExtension
{
    /// <summary>
    /// Returns the item so that a new promise can be stored and passed on in one expression.
    /// </summary>
    public static T Also<T>(this List<T> list, T item)
    {
        list.Add(item);
        return item;
    }
}
