/*
 * Builds the layer for toasts and the template that a toast is made from. Build registers
 * MakeToast as an asset and hands the parent object to the ToastManager as the place for toasts.
 * MakeToast wires two animators into a Toast, one that slides the whole toast and one that fades
 * its body. ToastArea, on the parent, keeps adjusting the area to the page's header and footer and
 * to an open popup.
 */
using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>The layer for toasts, above the popups.</summary>
internal static class ToastLayer
{
    private const string Asset = "toast";

    /// <summary>The order of the canvas: above popups and sheets.</summary>
    private const int Order = 20;
    private const float MinHeight = 56;
    private const float Margin = 16;
    private const float ActionWidth = 64;

    public static SceneObject Build()
    {
        // Registers the template only if the key is still free, so a second call of Build doesn't
        // add it twice. The function returns MakeToast itself, so no toast is built at this point.
        if (Stage.Running.Assets.FindKeys(Asset).Count == 0)
            Stage.Running.Assets.Add<Template<Toast>>(Asset, static () => MakeToast);
        // Toasts slide out from behind the controls of the page.
        SceneObject parent = new("Toasts") { RectNode.Fill(), new Mask { Softness = new(0, Margin) }, new ToastArea() };
        return new SceneObject("Toast layer")
        {
            new Canvas { Order = Order }, new ToastManager { ToastParent = parent }, parent, Tags.Staging(),
        };
    }

    private static SceneObject MakeToast()
    {
        var text = Parts.Label("", "Title 3", "white/default", vertical: VerticalAlignment.Middle);
        // Names are shown as they were typed.
        text.WithTags = false;
        Icon icon = new() { Shape = Theme.Icon("check"), Colour = Theme.Colour("e-chord") };
        RoundedImage background = new()
        {
            Radius = 18, Colour = Theme.Colour("surface-dark"), Shadow = Theme.Elevation("3"),
        };
        // The link has no title and no action yet and starts inactive. Toast gets its SimpleButton
        // below, so a toast without an action shows only icon and text.
        var action = Buttons.Link("", static () => { }, Anchored.Right(Margin, ActionWidth, Buttons.IconSize));
        action.Active = false;
        action.Require<LayoutElement>().Min = new(ActionWidth, -1);
        action.Require<SimpleButton>().EnabledTextColor = Theme.Colour("accent1");
        SceneObject body = new("Body")
        {
            new LayoutElement { Min = new(-1, MinHeight) }, background, new Group(),
            new HorizontalGroup { Padding = new(Margin, 6), Spacing = 12, Alignment = new(0, 0.5f) },
            new SceneObject("Icon") { new LayoutElement { Min = new(24) }, icon },
            new SceneObject("Message")
            {
                new LayoutElement { Preferred = new(0, -1), Flexible = new(1, -1) },
                new VerticalGroup { Padding = new(0, 10), ForceExpand = (true, false) },
                new SceneObject("Text") { text },
            },
            action,
        };
        // The same node positions the toast and is handed to Toast as its container, so both refer
        // to one rectangle.
        var rect = Anchored.Bottom(0);
        SceneObject toast = new("Toast")
        {
            rect, new Group(), new SizeToContent { Vertical = Fit.Preferred },
            new VerticalGroup { ForceExpand = (true, false) },
            new ReadingWidth { Top = Margin, Bottom = Margin },
        };
        AssetAnimationConfiguration slideAnimation = new()
        {
            Asset = toast, Props = [new(PropertyType.AnchorY) { AppearDuration = 0.3f, DisappearDuration = 0.25f }],
        };
        // A toast that is replaced fades out.
        SceneObject fadeObject = new("Fading")
        {
            new AssetAnimationConfiguration
            {
                Asset = body, Props = [new(PropertyType.Opacity) { DisappearDuration = 0.15f }],
            },
        };
        SimpleAnimator animator = new() { AssetAnimationContainers = [toast] };
        // The configuration sits on the Fading object but targets the body, while the slide
        // targets the toast, so the two animations don't change the same object. The body counts
        // as shown from the start, which is why only its disappearance has a duration.
        SimpleAnimator fadeAnimator = new() { AssetAnimationContainers = [fadeObject], ShownAtStart = true };
        fadeObject.Add(fadeAnimator);
        toast.Add(slideAnimation);
        toast.Add(animator);
        toast.Add(body);
        toast.Add(fadeObject);
        toast.Add(new Toast
        {
            ToastText = text, ToastIcon = icon, ToastBackground = background, ToastContainer = rect,
            Animator = animator, FadeAnimator = fadeAnimator, AnimationConfiguration = slideAnimation,
            ActionButton = action.Require<SimpleButton>(),
        });
        return toast;
    }

    /// <summary>Keeps toasts between the header and the footer of the page. A toast that would cover the buttons of a
    /// popup moves to the upper edge.</summary>
    private sealed class ToastArea : Behaviour
    {
        protected override void LateStep()
        {
            // Without toasts there is nothing to place, and Max below would throw on an empty
            // list.
            if (Object.Children.Count == 0 || Object.Parent?.Rect is not { } layer)
                return;
            var low = PageFooter.GetHeight(layer);
            var high = PageHeader.GetHeight(layer);
            var height = Object.Children.Max(static toast => toast.Rect.Height);
            // In a layer 800 high with a footer of 50, a toast of 70 reaches up to 120. A popup
            // whose lower edge is at 90 would be covered, so low becomes 730 and the toast gets
            // the top 70. With the edge at 200 it stays above the footer.
            if (GetPopupBottom(layer) < low + height)
            {
                low = layer.Height - height;
                high = 0;
            }
            Rect.SetOffsets(new(0, low), new(0, -high));
        }

        /// <summary>The lower edge of the popup. One that is as high as the window is ignored, since it has its own
        /// footer.</summary>
        private static float GetPopupBottom(RectNode layer)
        {
            // Infinity is never below the top of a toast, so without a popup the toasts stay at
            // the bottom.
            if (PopupManager.Instance?.AnswerablePopup is not { } popup)
                return float.PositiveInfinity;
            var corners = popup.Rect.WorldCorners();
            if (layer.ToLocal(corners[0]) is not { } lowerLeft || layer.ToLocal(corners[1]) is not { } upperLeft)
                return float.PositiveInfinity;
            // Subtracting the layer's minimum turns a local position into a height above its lower
            // edge: with a minimum of -400, a corner at -150 gives 250.
            return upperLeft.Y - lowerLeft.Y < layer.Height ? lowerLeft.Y - layer.Min.Y : float.PositiveInfinity;
        }
    }
}
