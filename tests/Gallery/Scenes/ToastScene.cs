/*
 * Shows two toasts over the kit scene, one with an action at the bottom and one with an icon at
 * the default position. Telling shows them in its start step and again at every click, and neither
 * call replaces earlier toasts.
 */
namespace Gallery;

/// <summary>Toasts at the edges of a page.</summary>
public static class ToastScene
{
    public static SceneObject Build() => new("Toasts") { KitScene.Build(), ToastLayer.Build(), new Telling() };

    private sealed class Telling : Behaviour, IPointerClick
    {
        public void PointerClick(PointerEvent pointer) => Tell();

        protected override void StartStep() => Tell();

        private static void Tell()
        {
            ToastManager.Show(
                "Added to Porch evenings", position: ToastPosition.Bottom, duration: 10, replacePrevious: false,
                action: new("View", static () => { }));
            ToastManager.Show(
                "Your microphone is listening", Theme.Icon("microphone"), replacePrevious: false, duration: 10);
        }
    }
}
