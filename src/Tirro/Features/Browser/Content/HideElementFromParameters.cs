namespace Tirro.Browser;

/// Hides a part of a page whose address asks for that.
public sealed class HideElementFromParameters : Behaviour
{
    public required SceneObject HideObject { get; init; }

    public string Key { get; init; } = "hidenav";

    protected override void EnableStep()
    {
        if (Url.Parse(RouterSingleton.CurrentUrl).GetQueryFirstParameter(Key) is { } value
            && value.Equals("true", StringComparison.OrdinalIgnoreCase))
            HideObject.Active = false;
    }

    protected override void DisableStep() => HideObject.Active = true;
}
