namespace Orvo.UI;

/// <summary>Switches an object between several sets of stylers.</summary>
public sealed class StyleSelector : Component
{
    private string _selector = "";

    /// <summary>A set of stylers, of which all are enabled while its id is selected.</summary>
    public sealed record StyleItem(string Id, params IReadOnlyList<Component> Stylers);

    public IReadOnlyList<StyleItem> Items { get; set; } = [];

    /// <summary>The id of the selected set.</summary>
    public string Selector
    {
        get => _selector;
        set
        {
            _selector = value;
            foreach (var styler in Items.SelectMany(static i => i.Stylers))
                styler.Enabled = false;
            foreach (var styler in Items.LastOrDefault(i => i.Id == value && i.Stylers.Count > 0)?.Stylers ?? [])
            {
                styler.Enabled = true;
                (styler as IStyler)?.DoApplyStyle();
            }
        }
    }

    protected override void WakeStep() => Selector = _selector;
}
