/*
 * Starts the real application on the test stage and shows popups through the helper, the router
 * and the packaged templates. StartApplication has to come first wherever the popup manager is
 * used, and it returns the helper once its promise is resolved. The popup tests then wait for the
 * object by name, step past its animation and click or read labels. Two tests walk through the
 * packaged XML files, one by hydrating them and one by comparing their member names with the C#
 * types.
 */
using System.Reflection;
using System.Xml;
using Backend;
using Orvo.Remoting;
using Orvo.Templating;

namespace Orvo.Tests.Templates;

public sealed class PopupTemplateTests : CloudTest
{
    private string[] FindPackagedTemplates() => Directory.GetFiles(
        Path.Combine(Host.Folders.Content, "templates"), "*.xml", SearchOption.AllDirectories);

    /// <summary>
    /// The helper's promise is asked for only after PopupManager has an instance. It is then kept,
    /// so that later polls watch the same promise.
    /// </summary>
    private PopupManagerHelper StartApplication()
    {
        global::Tirro.Startup.Begin(Host.Stage, Cloud);
        Promise<PopupManagerHelper>? helper = null;
        Host.WaitUntil(() =>
        {
            if (PopupManager.Instance is not null)
                helper ??= PopupManagerHelper.Service;
            return helper is { IsResolved: true };
        });
        return helper!.Value;
    }

    /// <summary>
    /// The first button answers with -1 and "ok" whatever its label says; the second answers with
    /// its index 1 and its own label.
    /// </summary>
    [Theory]
    [InlineData("Delete", -1, "ok")]
    [InlineData("Keep it", 1, "Keep it")]
    public void TheStandardPopupReturnsItsButton(string button, int index, string answered)
    {
        var answer = StartApplication().ShowDefaultTemplatePopup(
            "Delete this playlist?", "The songs stay where they are.", ["Delete", "Keep it"]);
        Host.WaitFor("Popup");
        // Gives the popup time to settle, because the click below aims at the position of a label.
        Host.Step(40);
        var shown = Host.Find("Popup").GetAllBelow<TextLabel>().Select(static label => label.Text);
        Assert.Equal(["Delete this playlist?", "The songs stay where they are.", "Delete", "Keep it"], shown);
        Host.Click(Host.Find("Popup").GetAllBelow<TextLabel>().Single(label => label.Text == button).Rect.WorldMiddle);
        Host.StepUntil(() => !answer.IsPending);
        Assert.Equal(new ModalResult(index, answered), answer.Value);
        Host.StepUntil(() => !PopupManager.Instance!.IsPopupOpen);
    }

    /// <summary>
    /// The refused addresses lack a template, leave it empty, lead out of the templates folder,
    /// name a file URL or give the name twice. %252e%252e turns into .. only when decoded twice.
    /// </summary>
    [Theory]
    [InlineData(
        "popup/all?template=popup.xml&frame=Default&Title=Five+weeks&x:/popup/content/Popup/Body/text()=Pay", true)]
    [InlineData("popup/all?frame=Default", false)]
    [InlineData("popup/?template=", false)]
    [InlineData("popup/?template=../configuration.json", false)]
    [InlineData("popup/?template=%252e%252e/configuration.json", false)]
    [InlineData("popup/?template=file:///etc/passwd", false)]
    [InlineData("popup/?template=popup.xml&template=popup.xml", false)]
    public void AnAddressOpensATemplateAsAPopup(string address, bool isShown)
    {
        StartApplication();
        // The start page must be open first, since the check below expects that a popup leaves the
        // current address unchanged.
        Host.StepUntil(() => RouterSingleton.CurrentUrl == "home/");
        var pass = RouterSingleton.Route(address);
        Assert.Equal(isShown, pass.IsResolved);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        if (!isShown)
            return;
        Host.WaitFor("Popup");
        // The declared parameter Title arrives, with + read as a space. The text Pay, addressed by
        // an x: path, does not: an address cannot use such paths, and the body stays empty.
        Assert.Equal(
            ["Five weeks", ""], Host.Find("Popup").GetAllBelow<TextLabel>().Select(static label => label.Text));
    }

    [Fact]
    public void ShowsARewardAndReportsItsButton()
    {
        var popups = StartApplication();
        List<string> answers = [];
        popups.OnDismiss.AddListener((result, popup) => answers.Add($"{popup}: {result}"));
        popups.ShowModalTemplatePlain("reward.xml", new Dictionary<string, string>
        {
            ["Title"] = "Five weeks in a row!",
            ["SecondaryButton"] = "See my calendar", ["SecondaryButtonActive"] = "True",
        });
        Host.WaitFor("Reward");
        // One second at 60 steps a second, after which the picture must have reached its full
        // scale.
        Host.Step(60);
        var reward = Host.Find("Reward");
        var texts = reward.GetAllBelow<TextLabel>().Select(static label => label.Text);
        // The body was not given and is empty, while "Keep it going" comes from the template
        // itself.
        Assert.Equal(["Five weeks in a row!", "", "Keep it going", "See my calendar"], texts);
        var picture = reward.Find("Picture/Drawing")?.Get<Image>()?.Sprite;
        Assert.Equal((360f, new Vector2(256)), (reward.Rect.Width, picture?.Part.Size));
        Assert.Equal(Vector2.One, reward.Find("Picture")!.Rect.Scale);
        Host.Click("Secondary");
        Host.StepUntil(() => !PopupManager.Instance!.IsPopupOpen);
        Assert.Equal(["reward.xml: button_2"], answers);
    }

    [Fact]
    public void ReadsAllPackagedTemplatesWithoutWarnings()
    {
        StartApplication();
        // Lines logged during the start are skipped, so that only the templates are judged.
        var before = Host.Log.Count;
        foreach (var file in FindPackagedTemplates())
        {
            var template = Template.HydrateFrom(File.ReadAllText(file));
            Host.WaitUntil(() => !template.IsPending);
            // Activated and stepped so that warnings from running components are counted as well.
            template.Value.Active = true;
            Host.Step(2);
        }

        Assert.DoesNotContain(Host.Log.Skip(before), static line => line.Level >= LogLevel.Warning);
    }

    /// <summary>Templates ignore the name of a missing member without a warning. A member that is renamed only in C#
    /// would therefore change the popups unnoticed.</summary>
    [Fact]
    public void PackagedTemplatesUseExistingMembers()
    {
        StartApplication();
        List<string> found = [];
        List<string> missing = [];
        foreach (var file in FindPackagedTemplates())
        {
            XmlDocument template = new();
            template.Load(file);
            TemplateNames names = new((XmlElement)template.SelectSingleNode("/*/components")!);
            // Visits the attributes at every depth below content.
            foreach (XmlAttribute attribute in template.SelectNodes("/*/content//@*")!)
            {
                // Nested elements name their member in the value, as in property-="Mover.Leg";
                // otherwise the attribute's own name holds it.
                var text = attribute.Name is "property-" or "array-" ? attribute.Value : attribute.Name;
                // Passes over layout attributes without a dot, such as pos, and those with nothing
                // after it, such as Mover.="", which name no member.
                if (text.Split('.') is not [var alias, { Length: > 0 } member])
                    continue;
                // Case is ignored, since templates may write showOnAndroid for ShowOnAndroid. An
                // alias without a type gives null and is counted as missing below.
                var members = names.TypeOf(alias)?.GetMember(
                    member, MemberTypes.Property | MemberTypes.Field,
                    BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase);
                (members is [_, ..] ? found : missing).Add($"{Path.GetFileName(file)}: {text}");
            }
        }

        Assert.Empty(missing);
        // Shows that members were really examined; with no files or no matches the check above
        // would pass emptily.
        Assert.Contains("popup.xml: Push.OnClick", found);
    }

    [Fact]
    public void OnlyTheFirstAnswerCounts()
    {
        PopupResolver resolver = new();
        List<string?> answers = [];
        resolver.OnDismiss.AddListener(answers.Add);
        resolver.DismissPopup(2);
        resolver.DismissPopup("later");
        // Listeners hear both answers, but Dismissed keeps the first. The number 2 arrives as
        // text.
        Assert.Equal(("2", "2 later"), (resolver.Dismissed.Value, string.Join(' ', answers)));
    }

    /// <summary>
    /// The second value is a phrase expected in the loaded XML; null means that loading must fail.
    /// </summary>
    [Theory]
    [InlineData("popup.xml", "below one")]
    [InlineData("popup-tablet.xml", "side by side")]
    [InlineData("reward-tablet.xml", "a picture that rises")]
    [InlineData("nothing.xml", null)]
    public void FallsBackToTheCommonTemplate(string path, string? found)
    {
        StartApplication();
        UrlPrefixAssetProvider templates = new($"https://{CloudHosts.Content}/templates/");
        var text = TemplateHelper.LoadTemplateDeviceSpecificXml(templates, path);
        if (found is not null)
            Assert.Contains(found, Wait(text));
        else
            Assert.ThrowsAny<Exception>(() => Wait(text));
    }
}
