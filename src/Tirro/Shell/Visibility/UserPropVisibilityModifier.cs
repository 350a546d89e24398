namespace Tirro.Shell;

/// Shows its object to learners who have given one of these answers, or to all others.
public sealed class UserPropVisibilityModifier : Behaviour
{
    public bool ShouldBeVisible { get; set; } = true;

    public string Key { get; set; } = "";

    public List<string> Values { get; set; } = [];

    /// Whether the learner has answered the question with one of these.
    public static bool HasAnswered(string key, IEnumerable<string> values) =>
        UserProps.TryGetUserProperty(key, out var answer) && answer is not null && values.Contains(answer);

    public void UpdateVisibility() => Object.Active = VisibilityForUserProp();

    public bool VisibilityForUserProp() => HasAnswered(Key, Values) == ShouldBeVisible;

    protected override void EnableStep() => UpdateVisibility();
}
