/*
 * Checks the rules that show or hide objects by address, user property or remote setting, and the
 * cards which the home page picks for the learner's focus. AddRule attaches a rule to the open
 * home page and runs two frames, so its first decision can be read at once. Later changes come
 * from RouterSingleton or UserProps and need further frames.
 */
using Tirro.Shell;

namespace Pages.Tests;

public sealed class VisibilityRuleTests : ApplicationTest
{
    private SceneObject AddRule(Component rule)
    {
        SceneObject shown = new("Shown") { rule };
        Host.Find("Home").Add(shown);
        Host.Step(2);
        return shown;
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void ShowsAnObjectOnMatchingAddresses(bool isInverted, bool isShownThere)
    {
        Open("home/");
        var shown = AddRule(
            new UrlPatternVisibilityModifier { ShowWhenUrlMatchesRegex = "^play", InvertRegex = isInverted });
        // "home/" doesn't match "^play", so the plain rule hides the object and the inverted one
        // shows it. Opening "play/" reverses both.
        Assert.Equal(!isShownThere, shown.Active);
        RouterSingleton.PushUrl("play/");
        Host.Step(60);
        // A hidden object must also be ignored by the layout, so that it leaves no gap.
        Assert.Equal((isShownThere, !isShownThere), (shown.Active, shown.GetOrAdd<LayoutElement>().Ignored));
    }

    [Fact]
    public void TheHomePageStartsWithTheTunerIfThatIsTheFocus()
    {
        // ShouldBeVisible = false turns the rule around: the object is hidden when the property
        // has a listed value, and stays visible while the property isn't set.
        UserPropVisibilityModifier rule =
            new() { Key = "mainfocus", Values = ["Tune my ukulele"], ShouldBeVisible = false };
        Open("home/");
        Assert.True(AddRule(rule).Active);
        Assert.Null(Host.Stage.Scenes.Find("Tune your ukulele"));
        UserProps.SetUserProperty("mainfocus", "Tune my ukulele");
        Host.Step();
        rule.UpdateVisibility();
        Assert.False(rule.Object.Active);
        // The home page is left and opened again before its new order is checked.
        RouterSingleton.PushUrl("play/");
        Host.Step(60);
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        // Y grows upwards, so the greater value belongs to the card nearer to the top.
        Assert.True(Host.FindMiddle("Tune your ukulele").Y > Host.FindMiddle("Today's practice").Y);
    }

    [Fact]
    public void TheHomePageShowsACardForEachFocus()
    {
        Open("home/");
        // A comma separates several focuses, and each adds its own card.
        UserProps.SetUserProperty("mainfocus", "Song,Ear");
        Host.Step(30);
        Assert.True(Host.FindMiddle("Play a song").Y > Host.FindMiddle("Train your ear").Y);
        Assert.Null(Host.Stage.Scenes.Find("Get into the swing"));
    }

    [Fact]
    public void AMissingSettingUsesTheDefaultState()
    {
        Open("home/");
        SceneObject content = new("Content");
        AddRule(new RemoteConfigUiVisibilityModifier
        {
            RemoteConfigKey = "nobody_knows", DefaultState = true, Content = content,
        });
        Assert.True(content.Active);
        // Both rules control the same content. The second key does exist in the configuration, so
        // its value wins over DefaultState and hides what the first rule had shown.
        AddRule(new RemoteConfigUiVisibilityModifier
        {
            RemoteConfigKey = "t3_show_homepage_iam", DefaultState = true, Content = content,
        });
        Assert.False(content.Active);
    }
}
