namespace Orvo.UI.Visual;

/// <summary>An icon that says whether something is on, with further ones for special times.</summary>
public sealed class ToggleMultiImage : Behaviour
{
    private bool _isAlternate;
    private bool _isOn;

    /// <summary>The icon follows it; without one, whoever sets the graphics does.</summary>
    public Toggle? Toggle { get; init; }

    public required Icon Image { get; init; }

    public required IconShape DefaultSprite { get; init; }

    public required IconShape SelectedSprite { get; init; }

    public IReadOnlyList<IconShape> AlternateSprites { get; init; } = [];

    public int AlternateIndex { get; set; }

    /// <summary>Is there while the icon is on, and not with the alternate ones.</summary>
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

    /// <summary>The same whether it is on or off.</summary>
    public IconShape GetAlternateTexture(bool isOn) => AlternateSprites[AlternateIndex];

    protected override void WakeStep()
    {
        Toggle?.Changed.AddListener(SetGraphicsActive);
        SetGraphicsActive(Toggle?.IsOn ?? _isOn);
    }

    protected override void DestroyStep() => Toggle?.Changed.RemoveListener(SetGraphicsActive);
}
