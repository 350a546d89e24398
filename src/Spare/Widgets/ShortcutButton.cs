using Orvo.UI.Visual;
using Tirro.Model;

namespace Spare;

/// <summary>Opens the page on which a task of the daily challenge can be done.</summary>
public sealed class ShortcutButton : Component
{
    // These two types have no effect.
    public ShortcutType ShownForType { get; init; }

    public ShortcutType ShownForTypeSecondary { get; init; }

    public string Route { get; init; } = "";

    public required SimpleButton Button { get; init; }

    protected override void WakeStep()
    {
        Button.OnClick.RemoveAllListeners();
        Button.OnClick.AddListener(() => RouterSingleton.PushUrl(Route));
    }
}
