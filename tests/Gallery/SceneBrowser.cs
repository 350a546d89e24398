/*
 * Keeps one scene loaded on the stage at a time, either the list or a gallery scene. Row clicks
 * and the back key both go through Show, which replaces the loaded scene. The list is built anew
 * on each return.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>The list of all scenes. A click opens one, and the back key returns.</summary>
public sealed class SceneBrowser
{
    private readonly Stage _stage;
    /// <summary>
    /// The loaded scene, which may be the list itself. It is null only until the first Show.
    /// </summary>
    private Scene? _currentScene;

    public SceneBrowser(Stage stage)
    {
        _stage = stage;
        stage.Keys.BackPressed.AddListener(() => Show(null));
    }

    /// <summary>Shows a scene, or the list if it is null.</summary>
    public void Show(GalleryScene? scene)
    {
        // The old scene goes first, as both are loaded under the same name.
        if (_currentScene is not null)
            _stage.Scenes.Unload(_currentScene);
        _currentScene = _stage.Scenes.Load("Gallery", scene?.Build() ?? List());
    }

    private SceneObject List()
    {
        // 80 for the heading and margins plus 62 for each row, so ten scenes give 700. The height
        // must follow the row distance used in Row.
        var content = new RectNode
        {
            AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1),
            SizeDelta = new(0, 80 + GalleryScenes.All.Count * 62),
        };
        return new("List")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            new SceneObject("Scroll")
            {
                RectNode.Fill(), new Mask(), new ScrollView { Content = content },
                new SceneObject("Content") { content, Text("Gallery", "Heading 1", 20, 20) }
                    .With(GalleryScenes.All.Select(Row)),
            },
        };
    }

    private SceneObject Row(GalleryScene scene, int place)
    {
        // Held in a variable because the focus handler below changes its border.
        RoundedImage look =
            new() { Radius = 16, Shadow = Theme.Elevation("1"), BorderColour = Theme.Colour("accent1") };
        return new(scene.Name)
        {
            new RectNode
            {
                // Row 0 starts 72 below the top and row 1 at 134. Each is 54 high, which leaves a
                // gap of 8.
                AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1), Position = new(0, -72 - place * 62),
                SizeDelta = new(-40, 54),
            },
            look,
            new Button
            {
                Clicked = { () => Show(scene) },
                StateChanged = { state => look.Border = state == ControlState.Focused ? 2 : 0 },
            },
            Text(scene.Name, "Title 2", 16, 16),
        };
    }
}
