namespace Orvo.UI.Visual;

/// <summary>An icon for on and off, with alternative icons for special occasions.</summary>
public sealed class ToggleMultiImage : Behaviour
{
    private bool _isAlternate;
    private bool _isOn;

    /// <summary>The toggle that the icon follows. If null, other components set the icon.</summary>
    public Toggle? Toggle { get; init; }

    public required Icon Image { get; init; }

    public required IconShape DefaultSprite { get; init; }

    public required IconShape SelectedSprite { get; init; }

    public IReadOnlyList<IconShape> AlternateSprites { get; init; } = [];

    public int AlternateIndex { get; set; }

    /// <summary>Visible while the icon is on, but not with alternative icons.</summary>
    public SceneObject? Highlight { get; init; }

    public bool IsAlternate => _isAlternate;

    public void SetGraphicsActive(bool isOn)
    {
        _isOn = isOn;
        Image.Shape = _isAlternate ? GetAlternateTexture(isOn) : GetDefaultTexture(isOn);
        Highlight?.Active = isOn;
    }

    public void UseAlternateGraphics(bool isAlternate)
    {
        _isAlternate = isAlternate;
        SetGraphicsActive(_isOn);
        Highlight?.Active = false;
    }

    public IconShape GetDefaultTexture(bool isOn) => isOn ? SelectedSprite : DefaultSprite;

    /// <summary>Returns the alternative icon, which is the same for on and off.</summary>
    public IconShape GetAlternateTexture(bool isOn) => AlternateSprites[AlternateIndex];

    protected override void WakeStep()
    {
        Toggle?.Changed.AddListener(SetGraphicsActive);
        SetGraphicsActive(Toggle?.IsOn ?? _isOn);
    }

    protected override void DestroyStep() => Toggle?.Changed.RemoveListener(SetGraphicsActive);
}
