/*
 * Checks popups built from templates, opened once by a direct call and once by an address. Both
 * tests start the application through Begin, which hands over the popup helper. They then find the
 * popup in the scene by the name "Frame" and read its labels. Addresses that are refused must
 * leave the router where it was.
 */
using Orvo.UI;

namespace Tirro.Tests.Templates;

public sealed class PopupTemplateTests : CloudTest
{
    private PopupManagerHelper Begin()
    {
        Startup.Begin(Host.Stage, Cloud);
        Promise<PopupManagerHelper>? helper = null;
        Host.WaitUntil(() =>
        {
            // The helper is requested only once the manager exists, and ??= keeps that one promise
            // over the later polls.
            if (PopupManager.Instance is not null)
                helper ??= PopupManagerHelper.Service;
            return helper is { IsResolved: true };
        });
        return helper!.Value;
    }

    [Theory]
    [InlineData("Delete", 0)]
    [InlineData("Keep it", 1)]
    public void TheStandardPopupAnswersWithItsButton(string button, int index)
    {
        var answer = Begin().ShowDefaultTemplatePopup("Delete this playlist?", "The songs stay where they are.", ["Delete", "Keep it"]);
        Host.WaitUntil(() => Host.Stage.Scenes.Find("Frame") is not null);
        Host.Step(40);
        var shown = Host.Find("Frame").GetAllBelow<TextLabel>().Select(static label => label.Text);
        // The order counts too: title, body, then the buttons as they were passed.
        Assert.Equal(["Delete this playlist?", "The songs stay where they are.", "Delete", "Keep it"], shown);
        Host.Click(Host.Find("Frame").GetAllBelow<TextLabel>().Single(label => label.Text == button).Rect.WorldMiddle);
        Host.StepUntil(() => !answer.IsPending);
        // The answer holds the button's position in the passed list and its text, such as 1 and
        // "Keep it".
        Assert.Equal(new ModalResult(index, button), answer.Value);
        Host.StepUntil(() => !PopupManager.Instance!.IsPopupOpen);
    }

    [Theory]
    [InlineData("popup/all?template=popup.xml&frame=Default&Title=Five+weeks&Body=", true)]
    [InlineData("popup/all?frame=Default", false)]
    [InlineData("popup/?template=", false)]
    [InlineData("popup/?template=../configuration.json", false)]
    [InlineData("popup/?template=%252e%252e/configuration.json", false)]
    [InlineData("popup/?template=file:///etc/passwd", false)]
    [InlineData("popup/?template=popup.xml&template=popup.xml", false)]
    public void AnAddressShowsATemplateAboveThePage(string address, bool isShown)
    {
        Begin();
        Host.StepUntil(() => RouterSingleton.CurrentUrl == "home/");
        var pass = RouterSingleton.Route(address);
        // Checked without stepping the host, so a valid address has to resolve at once.
        // "%252e%252e" becomes ".." only after decoding twice, and must be refused as well.
        Assert.Equal(isShown, pass.IsResolved);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        if (!isShown)
            return;
        Host.WaitUntil(() => Host.Stage.Scenes.Find("Frame") is not null);
        Assert.Contains(Host.Find("Frame").GetAllBelow<TextLabel>(), static label => label.Text == "Five weeks");
    }
}
