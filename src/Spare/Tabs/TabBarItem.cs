/*
 * Links one tab's button, label, image and badge to the controller of its bar. A click runs
 * Select, which marks the tab and passes it to the controller; SetTab there sets IsSelected on
 * each tab by index. Title, image and badge properties forward to optional parts: without the
 * part, setters do nothing and getters return an empty or clear value, or null.
 */
using Orvo.Core.Extensions;

namespace Orvo.UI.Visual;

/// <summary>An event of a tab bar, with the tab that it is about.</summary>
public class EngineEventWithTabBarItem : SceneEvent<TabBarItem>;

/// <summary>A tab of a tab bar.</summary>
public class TabBarItem : BasicUIComponent, IPointerEnter, IPointerExit
{
    public TextLabel? TitleLabel { get; init; }

    public Image? Image { get; init; }

    public Badge? Badge { get; init; }

    public TabBarController? BarController { get; set; }

    public int Index { get; set; }

    public bool IsSelected
    {
        get;
        set
        {
            // Select and then SetTab both set true on a clicked tab; this check keeps the second
            // from raising the event again.
            if (field == value)
                return;
            field = value;
            OnSelectionChanged.Raise(value);
        }
    }

    /// <summary>Raised when the selection changes, to update the style.</summary>
    public EngineEventWithBool OnSelectionChanged { get; init; } = new();

    public string Title
    {
        get => TitleLabel?.Text ?? "";
        set => TitleLabel?.Text = value;
    }

    public Sprite? ItemImage
    {
        get => Image?.Sprite;
        set => Image?.Sprite = value;
    }

    public string BadgeTitle
    {
        get => Badge?.Title ?? "";
        set => Badge?.Title = value;
    }

    public Colour BadgeColor
    {
        get => Badge?.Color ?? Colour.Clear;
        set => Badge?.Color = value;
    }

    public Colour BackgroundColor
    {
        get;
        set
        {
            field = value;
            // The colour is kept in the property even if the object has no Graphic to show it.
            Object.Get<Graphic>()?.Colour = value;
        }
    }

    public bool IsFullyVisible => Object.ActiveInTree && Rect.IsFullyVisible();

    public void Select()
    {
        IsSelected = true;
        // SetTab looks the tab up by Index, so Index must match its position in the bar.
        BarController?.OnSelected(this);
    }

    public virtual void PointerEnter(PointerEvent pointer) => BarController?.OnEntered(this);

    public virtual void PointerExit(PointerEvent pointer) => BarController?.OnPointerExited(this);

    protected override void WakeStep()
    {
        base.WakeStep();
        Object.GetOrAdd<Button>().Clicked.AddListener(Select);
    }
}
