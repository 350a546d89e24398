/*
 * Runs the whole start on a test stage and checks the popups and click events of the main scene.
 * Each test calls Startup.Begin and then steps the host until the part it needs exists, because
 * the popup manager, the router and the page appear only some frames later. Popups enter through
 * PopupManager, TirroLogic or the helper's service, and the outcome is read from the scenes or
 * from the cloud's recorder.
 */
using Orvo.Templating;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tests;

public sealed class MainSceneTests : CloudTest
{
    [Theory]
    [InlineData(231, 500)]
    [InlineData(412, 892)]
    [InlineData(820, 1180)]
    public void PopupsAreScaledLikeThePages(int width, int height)
    {
        Host.Resize(width, height);
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => PopupManager.Instance is not null);
        var popup = ModalPopup.Build(
            PopupFrame.Medal("trash"), "Delete this playlist?", "The songs in it stay where they are.", new(),
            "Yes", "No");
        PopupManager.Instance!.Enqueue(popup);
        Host.Step(90);
        var corners = popup.Rect.WorldCorners();
        var pages = Host.Find("Pages").Get<Canvas>()!;
        // Corners 0 and 2 lie opposite each other, so their X difference is the popup's width on
        // the stage. It must follow the scale of the Pages canvas: at a scale of 1.5, 540 is
        // expected.
        Assert.Equal(360 * pages.Scale, corners[2].X - corners[0].X, 0.5f);
    }

    [Fact]
    public void ReportsAPopupThatFailsAndShowsTheNext()
    {
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => RouterSingleton.CurrentUrl == "home/" && PopupManager.Instance is not null);
        // This factory throws instead of returning a popup. The queue must go on to "Next" all the
        // same, and a label must tell the learner about the failure.
        TirroLogic.Popup(static () => throw new FormatException("no such picture"));
        TirroLogic.Popup(static () => new("Next") { RectNode.Fill(), new Dismissible() });
        Host.StepUntil(() => Host.Stage.Scenes.Find("Next") is not null);
        Host.StepUntil(() => Host.Stage.Scenes.FindAll<TextLabel>().Any(
            static label => label.Text == "A message can't be shown right now."));
    }

    [Fact]
    public void ReportsClicksAndPopupResults()
    {
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => RouterSingleton.CurrentUrl == "home/");
        var popups = PopupManagerHelper.Service;
        Host.StepUntil(() => popups.IsResolved);
        var card = Template.HydrateFrom("""
            <card><components><Button as="Button" /><RouterInvoker as="Router" /></components><content>
              <Card Router.="">
                <click property-="Button.Clicked" target="~" component="Router"
                       operation="Route" argument="event/button_try?colour=red" />
              </Card>
            </content><assets /></card>
            """);
        Host.StepUntil(() => card.IsResolved);
        card.Value.Get<Button>()!.Clicked.Raise();
        // Routing to the purchase event is refused and leaves no record, unlike button_try from
        // the card. PreviousUrl stays null, since an event route is no page to go back to.
        Assert.True(RouterSingleton.Route("event/purchase").IsRejected);
        Assert.Null(RouterSingleton.PreviousUrl);
        popups.Value.ShowDefaultTemplatePopup("Well done!", "", ["Fine"]);
        Host.StepUntil(() => Host.Stage.Scenes.Find<Dismissible>() is not null);
        Host.Stage.Scenes.Find<Dismissible>()!.Dismiss("ok");
        Host.Step(30);
        var records = Wait(Cloud.Recorder.ReadAsync(50)).ToLookup(static record => record.Name);
        Assert.Single(records["button_try"]);
        Assert.Single(records["modal_popup_result"]);
        Assert.Empty(records["purchase"]);
    }
}
