namespace Tirro.Shell;

/// <summary>Hides a part of the page if its URL asks for it.</summary>
public sealed class HideElementFromParameters : Behaviour
{
    private const string DefaultKey = "hidenav";

    public required SceneObject HideObject { get; init; }

    public string Key { get; init; } = DefaultKey;

    /// <summary>Whether the URL asks to hide the element.</summary>
    public static bool IsRequestedBy(Url url, string key = DefaultKey) =>
        "true".Equals(url.GetQueryFirstParameter(key), StringComparison.OrdinalIgnoreCase);

    protected override void EnableStep()
    {
        if (IsRequestedBy(Url.Parse(RouterSingleton.CurrentUrl), Key))
            HideObject.Active = false;
    }

    protected override void DisableStep() => HideObject.Active = true;
}
