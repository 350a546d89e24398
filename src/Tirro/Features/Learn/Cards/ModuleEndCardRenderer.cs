/*
 * Closes a module's page with a title, a subtitle and a button. Build lays out the lasting labels
 * and an empty slot, and each Render fills them from the item. The button's link is kept in a
 * field that GoToLink reads when clicked.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

[GenerateJson("module_end")]
internal sealed partial record ModuleEndItem(
    string Title = "", string Subtitle = "", [JsonName("buttonText")] string ButtonText = "",
    string Link = "") : CardItem;

/// <summary>The last card of a module's page, with a button that leads on.</summary>
public sealed class ModuleEndCardRenderer : ContentItemRenderer
{
    private readonly TextLabel _title = Parts.Label("", "Heading 3");
    private readonly TextLabel _subtitle = Parts.Label("", "Body 1", "text-secondary");
    /// <summary>
    /// The slot reserves the button's height in the vertical group, so the layout doesn't depend on
    /// the button that Render puts into it.
    /// </summary>
    private readonly SceneObject _buttonSlot =
        new("Button") { new LayoutElement { Preferred = new(-1, Buttons.CardHeight) } };
    private string _link = "";

    private ModuleEndCardRenderer() { }

    public static SceneObject Build()
    {
        ModuleEndCardRenderer card = new();
        // The height of 0 is only a start: SizeToContent takes it from the group's preferred
        // height.
        return new("Module end")
        {
            Anchored.Top(0), new Group(), card, new SizeToContent { Vertical = Fit.Preferred },
            new VerticalGroup { Padding = new(0, 16), Spacing = 8, ForceExpand = (true, false) },
            new SceneObject("Title") { card._title }, new SceneObject("Subtitle") { card._subtitle }, card._buttonSlot,
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        ModuleEndItem item = new(json);
        _link = item.Link;
        _title.Text = item.Title;
        _subtitle.Text = item.Subtitle;
        // Beside the list of what the learner can do then, it begins at the same height.
        Object.Get<VerticalGroup>()?.Padding = new(0, context is IPathLayout { HasColumns: true } ? 6 : 16);
        // The button gets its text when it is built, so a new one replaces the old at each render.
        _buttonSlot.ReplaceChildren(
            Buttons.Secondary(item.ButtonText, GoToLink, Anchored.Left(0, 240, Buttons.CardHeight)));
    }

    public void GoToLink() => RouterSingleton.PushUrl(_link);
}
