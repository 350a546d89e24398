/*
 * Maps the type names written in templates to .NET types and creates components from them. The
 * static constructor registers the built-in components before any member here is first used, so a
 * lookup through Find can see them. Find gives a type, which GetOrAdd or Create then turns into a
 * component. A name that isn't registered gives null, and GetOrAdd and Create both answer a null
 * type with null, so a caller can chain the calls and check once at the end.
 */
using Orvo.UI;
using Orvo.UI.Visual;

namespace Orvo.Templating;

/// <summary>The types that templates can use. Features register their own components in <see
/// cref="ComponentNames"/>.</summary>
internal static class TemplateTypes
{
    /// <summary>The types other than components.</summary>
    private static readonly Dictionary<string, Type> OtherTypes = new()
    {
        ["SceneObject"] = typeof(SceneObject), ["Sprite"] = typeof(Sprite), ["Texture"] = typeof(Texture),
    };

    /// <summary>
    /// Runs once, on the first use of a member of this class. Code that goes straight to
    /// ComponentNames doesn't trigger it.
    /// </summary>
    static TemplateTypes()
    {
        ComponentNames.Add<RectNode>();
        ComponentNames.Add<Group>();
        ComponentNames.Add<Mask>();
        ComponentNames.Add<LayoutElement>();
        ComponentNames.Add<SizeToContent>();
        ComponentNames.Add<HorizontalGroup>();
        ComponentNames.Add<VerticalGroup>();
        ComponentNames.Add<GridGroup>();
        ComponentNames.Add<Image>();
        ComponentNames.Add<RawImage>();
        ComponentNames.Add<RoundedImage>();
        ComponentNames.Add<TileImage>();
        ComponentNames.Add<Ring>();
        ComponentNames.Add<Icon>();
        // Registered with two extra names, so that templates which say Text or StyledTextBase get
        // a TextLabel too.
        ComponentNames.Add<TextLabel>("Text", "StyledTextBase");
        ComponentNames.Add<Button>();
        ComponentNames.Add<Shortcut>();
        ComponentNames.Add<Toggle>();
        ComponentNames.Add<ToggleGroup>();
        ComponentNames.Add<Touchable>();
        ComponentNames.Add<ScrollView>();
        ComponentNames.Add<BackButton>();
        ComponentNames.Add<SimpleButton>();
        ComponentNames.Add<ModalDismissButton>();
        ComponentNames.Add<Dismissible>();
        ComponentNames.Add<PopupResolver>();
        ComponentNames.Add<RouterInvoker>();
        ComponentNames.Add<DeeplinkNavigator>();
        ComponentNames.Add<ContentFrame>();
        ComponentNames.Add<SimpleAnimator>();
        ComponentNames.Add<AssetAnimationConfiguration>();
        ComponentNames.Add<AssetAnimatorSceneObjectActivator>();
        ComponentNames.Add<ActivityPulseAnimator>();
        ComponentNames.Add<Spin>();
        ComponentNames.Add<InteractionStep>();
        ComponentNames.Add<ColorStyler>();
        ComponentNames.Add<GradientStyler>();
        ComponentNames.Add<TextStyler>();
        ComponentNames.Add<IconStyler>();
        ComponentNames.Add<ElevationStyler>();
        ComponentNames.Add<UIComponentVisibilityModifier>();
        ComponentNames.Add<UIVisibilityCascadeControl>();
        ComponentNames.Add<UIVisibilityPlatformModifier>();
        ComponentNames.Add<UIExperimentVisibilityModifier>();
        ComponentNames.Add<UIExperimentWeight>();
        ComponentNames.Add<RemoteConfigSceneObjectVisibility>();
        ComponentNames.Add<LogicLatch>();
        ComponentNames.Add<LogicAnd>();
        ComponentNames.Add<LogicOr>();
        ComponentNames.Add<LogicCounter>();
        ComponentNames.Add<BroadcastEvent>();
        ComponentNames.Add<TemplateParameterDesignator>();
        ComponentNames.Add<TemplateEventCallerWithValue>();
    }

    /// <summary>Finds a type by its full name or the last part of it. A module after a comma is ignored.</summary>
    public static Type? Find(string name)
    {
        // "Orvo.UI.Image, Orvo" becomes "Orvo.UI.Image", which is looked up whole first and then
        // as "Image". Without a dot, LastIndexOf gives -1, so the second lookup starts at 0 and
        // uses the same name again.
        var plain = name.Split(',')[0].Trim();
        return FindRegistered(plain) ?? FindRegistered(plain[(plain.LastIndexOf('.') + 1)..]);
    }

    /// <summary>Returns the object's component of this type, which is added if there is none.</summary>
    public static Component? GetOrAdd(SceneObject target, Type? type)
    {
        if (type is null)
            return null;
        // The rectangle is taken from the object's own property, so this path never creates a
        // second RectNode.
        if (type == typeof(RectNode))
            return target.Rect;
        // A component of a derived type counts as well, so asking for a base type can return a
        // subclass instance. With several matches the first one is taken.
        if (target.Components.FirstOrDefault(type.IsInstanceOfType) is { } existing)
            return existing;
        // Null for a type that doesn't derive from Component, such as one that is only in
        // OtherTypes; the object is then left unchanged.
        var component = Create(type);
        if (component is not null)
            target.Add(component);
        return component;
    }

    /// <summary>Creates a component, or returns null for types that aren't components.</summary>
    public static Component? Create(Type? type) =>
        type is not null && type.IsSubclassOf(typeof(Component)) ? (Component?)Activator.CreateInstance(type) : null;

    /// <summary>
    /// A component name wins over an equal name in OtherTypes.
    /// </summary>
    private static Type? FindRegistered(string name) => ComponentNames.Find(name) ?? OtherTypes.GetValueOrDefault(name);
}
