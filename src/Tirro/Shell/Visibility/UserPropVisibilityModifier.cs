namespace Tirro.Shell;

/// <summary>Shows its object to learners who gave one of these answers, or to all others.</summary>
public sealed class UserPropVisibilityModifier : Behaviour
{
    /// <summary>Whether the object is shown to learners who gave one of the answers, and not to all others.</summary>
    public bool ShouldBeVisible { get; set; } = true;

    /// <summary>The question, as a key of <see cref="UserProps"/>.</summary>
    public string Key { get; set; } = "";

    public List<string> Values { get; set; } = [];

    public void UpdateVisibility() => Object.Active = VisibilityForUserProp();

    public bool VisibilityForUserProp() =>
        ShouldBeVisible ==
            (UserProps.TryGetUserProperty(Key, out var answer) && answer is not null && Values.Contains(answer));

    protected override void EnableStep() => UpdateVisibility();
}
