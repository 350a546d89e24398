using Modules.Init;
using Tirro.Levels;
using Tirro.UI;

namespace Tirro.Home;

/// <summary>Greets the learner by the time of day, and by name if it is known.</summary>
public sealed class Greeting : LifecycleBehaviour
{
    /// <summary>The space for the header's progress display and menu button.</summary>
    private const float RightMargin = 48 + ProgressionHeader.Width;

    private const float UpdateSeconds = 60;

    /// <summary>The maximum length of a name that is shown whole. Of a longer one only the first word is
    /// shown.</summary>
    private const int MaxNameLength = 16;

    private readonly TextLabel _timeOfDay = Parts.Label("", "Caption 1");
    private readonly TextLabel _name = Parts.Label("", "Heading 2");

    private Greeting()
    {
        _name.Wrap = false;
        _name.MinSize = 16;
        _name.OverflowMode = TextOverflow.Ellipsis;
    }

    public static SceneObject Build()
    {
        Greeting greeting = new();
        return new("Greeting")
        {
            greeting, new SceneObject("Time of day") { Anchored.Top(20, 11), greeting._timeOfDay },
            new SceneObject("Name") { Anchored.Inside(0, 28, RightMargin, 0), greeting._name },
        };
    }

    protected override void WakeStep()
    {
        ShowName(null);
        ServiceManager.Get<IAuthenticatedUser>().Then(user => SubscribeUntilDestroy(user, ShowName));
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        StartRoutine(UpdateWithTime());
    }

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        ShowTimeOfDay();
    }

    /// <summary>Updates the greeting, since the page may stay open overnight.</summary>
    private IEnumerator<Wait> UpdateWithTime()
    {
        while (true)
        {
            ShowTimeOfDay();
            yield return Wait.UnscaledSeconds(UpdateSeconds);
        }
    }

    private void ShowTimeOfDay() => _timeOfDay.Text = Stage.Running.Clock.LocalNow.Hour switch
    {
        >= 5 and < 12 => "Good morning",
        >= 12 and < 18 => "Good afternoon",
        _ => "Good evening",
    };

    private void ShowName(IUserIdentity? user) =>
        _name.Text = user?.DisplayName?.Trim() is { Length: > 0 } name ? $"Hi, {Shorten(name)}!" : "Hi there!";

    /// <summary>Returns the whole name unless it is long, since "Mary Ann" isn't Mary.</summary>
    private static string Shorten(string name) => name.Length <= MaxNameLength ? name : name.Split(' ')[0];
}
