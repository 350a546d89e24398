namespace Orvo.UI.Visual;

/// <summary>A small number on another object.</summary>
public sealed class Badge : BasicUIComponent
{
    public Graphic? Background { get; set; }

    public TextLabel? TitleLabel { get; set; }

    /// <summary>The text. Setting it also shows the badge.</summary>
    public string Title
    {
        get => TitleLabel?.Text ?? "";
        set
        {
            if (TitleLabel is null)
                return;
            TitleLabel.Text = value;
            Object.Active = true;
        }
    }

    /// <summary>The background's colour. Setting it also shows the badge.</summary>
    public Colour Color
    {
        get => Background?.Colour ?? Colour.White;
        set
        {
            if (Background is null)
                return;
            Background.Colour = value;
            Object.Active = true;
        }
    }

    public void Set(bool active) => Object.Active = active;

    public void Set(Vector2 position) => Rect.WorldPosition = position;
}
