using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>Keeps the switch for left-handed chord diagrams up to date with the learner's setting.</summary>
public sealed class LeftHandedness : LifecycleBehaviour
{
    public required ToggleButton LeftHandednessToggle { get; init; }

    /// <summary>Says whether the switch is on; null if the page has no such text.</summary>
    public TextLabel? LeftHandedOnText { get; init; }

    /// <summary>Explains what the switch does; null if the page has no such text.</summary>
    public TextLabel? LeftHandedStatusText { get; init; }

    private static IMutableObservable<bool> IsLeftHanded =>
        CoreModelLocator.CoreModel.CursorProfileData().CursorIsLeftHanded();

    public static void ToggleLeftHandedness(bool isOn)
    {
        IsLeftHanded.Swap(_ => isOn);
        Analytics.Track(new LeftHandednessEvent { Value = isOn ? 1 : 0 });
    }

    /// <summary>Shows the setting on the switch and in its texts.</summary>
    public void HandleHandedness(bool isLeftHanded, bool isAnimated)
    {
        LeftHandednessToggle.SetStateWithoutInvoke(isLeftHanded, isAnimated);
        LeftHandedOnText?.Text = $"Left handed mode <b>{(isLeftHanded ? "ON" : "OFF")}</b>";
        LeftHandedStatusText?.Text =
            isLeftHanded ? "Chord diagrams are mirrored" : "Chord diagrams are right-handed";
    }

    protected override void StartStep() =>
        SubscribeUntilDestroy(IsLeftHanded, isLeftHanded => HandleHandedness(isLeftHanded, isAnimated: false));

    /// <summary>Reported when the learner switches between the hands. The value is 1 for left-handed.</summary>
    public sealed class LeftHandednessEvent : ITypedEvent
    {
        public int Value;
    }
}
