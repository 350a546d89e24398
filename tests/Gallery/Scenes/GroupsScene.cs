using Orvo.UI.Visual;
using Orvo.UI.Visual.ButtonGroups;
using static Gallery.Parts;

namespace Gallery;

/// <summary>A selection among several options, and icons that follow a toggle.</summary>
public static class GroupsScene
{
    private static readonly string[] Names = ["songs", "ukulele", "tuner", "flame"];

    public static SceneObject Build()
    {
        var told = Tirro.UI.Parts.Label("Nothing is chosen.", "Body 1");
        SelectableItemsGroup items = new();
        SceneObject[] pictures = [.. Names.Select(static name => Icon(name, 20, 400, 96, "action-primary"))];
        RadioGroup radio = new() { Items = [.. pictures] };
        return new SceneObject("Groups")
        {
            new Canvas(), PageFrame.Background(), PageFrame.TitleBar("Groups"),
            new SceneObject("Told") { At(20, 76, 372, 24), told },
            new SceneObject("Items")
            {
                At(20, 116, 372, 84), new HorizontalGroup { Spacing = 12 }, items,
                new StartAction
                {
                    OnStart = () => items.SelectedId.Subscribe(
                        id => told.Text = id is null ? "Nothing is chosen." : $"Chosen: {id}"),
                },
            }.With(Names.Select(Item)),
            Buttons.Secondary("The last one", () => items.SelectItem(Names[^1]), At(20, 216, 180, 48)),
            Buttons.Tertiary("None", () => items.SelectedId.Value = null, At(212, 216, 180, 48)),
            Text("One picture at a time", "Caption 1", 20, 296), radio,
            Segments.Build(Names, 0, place => radio.ActivateItem(pictures[place]), At(20, 324, 372, Segments.Height)),
            new StartAction { OnStart = () => radio.ActivateItem(pictures[0]) },
            Text("Icons that follow a toggle", "Caption 1", 20, 530), Switched(), Special(),
        }.With(pictures);
    }

    private static SceneObject Item(string name)
    {
        var (plain, chosen) = (Look("surface-sunken", "text-secondary"), Look("accent1", "text-primary"));
        SelectableItem item = new() { Id = name, NormalItem = plain, SelectedItem = chosen };
        return new(name)
        {
            new LayoutElement { Preferred = new(84, 84) }, new Touchable(), item, plain, chosen,
            new Button { Clicked = { () => item.Selected = true } }, new FocusRing { Radius = 16 },
        };

        SceneObject Look(string ground, string sign) => new("Look")
        {
            RectNode.Fill(), new RoundedImage { Radius = 16, Colour = Theme.Colour(ground) },
            Icon(name, 26, 26, 32, sign),
        };
    }

    private static SceneObject Switched()
    {
        Icon shown = new() { Colour = Theme.Colour("text-primary") };
        ToggleImageSwitcher switcher = new()
        {
            TargetImage = shown, OnImage = Theme.Icon("pause"), OffImage = Theme.Icon("play"),
        };
        return new("Switched")
        {
            At(20, 560, 56, 56), new Toggle { Changed = { switcher.OnToggleStateChanged } }, switcher, shown,
            new FocusRing { Radius = 16 },
        };
    }

    private static SceneObject Special()
    {
        Icon shown = new() { Colour = Theme.Colour("text-primary") };
        Toggle toggle = new();
        ToggleMultiImage image = new()
        {
            Toggle = toggle, Image = shown, DefaultSprite = Theme.Icon("microphone"),
            SelectedSprite = Theme.Icon("volume"), AlternateSprites = [Theme.Icon("flame")],
        };
        return new("Special")
        {
            RectNode.Fill(),
            new SceneObject("Icon") { At(100, 560, 56, 56), toggle, image, shown, new FocusRing { Radius = 16 } },
            Buttons.Secondary(
                "A special time", () => image.UseAlternateGraphics(!image.IsAlternate), At(212, 564, 180, 48)),
        };
    }
}
