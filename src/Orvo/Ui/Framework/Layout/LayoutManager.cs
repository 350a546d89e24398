using Modules.Init;

namespace Orvo.UI;

using Orvo.Core;

/// <summary>Determines the layout type from the screen or window, such as a phone held upright, and scales the
/// interface accordingly.</summary>
public sealed partial class LayoutManager : BasicBehaviour
{
    // Each type has a typical ratio of width to height, in thousandths. The nearest one is chosen.
    private static readonly (int Ratio, LayoutType Type)[] PhonePortraitTypes =
        [(562, LayoutType.PhonePortraitSmall), (461, LayoutType.PhonePortraitLarge)];
    private static readonly (int Ratio, LayoutType Type)[] PhoneTypes =
        [.. PhonePortraitTypes, (1777, LayoutType.PhoneLandscapeSmall), (2165, LayoutType.PhoneLandscapeLarge)];
    private static readonly (int Ratio, LayoutType Type)[] TabletTypes =
        [(1333, LayoutType.TabletLandscapeNormal), (1600, LayoutType.TabletLandscapeWide)];

    private readonly Observable<Orientations> _orientation = new();
    private LayoutType _currentLayoutType;
    private (Vector2 Size, float Density) _lastScreen;

    public required IReadOnlyList<LayoutConfig> LayoutConfigs { get; init; }

    /// <summary>The canvases that are scaled: those of the pages, and of everything above them.</summary>
    public IReadOnlyList<Canvas> CanvasScalers { get; init; } = [];

    public bool UsePhoneLayoutAsTabletLayout { get; init; }

    /// <summary>The smallest window, in logical pixels, that is laid out as a tablet if it is wider than high. Smaller
    /// ones are laid out as a phone. If null, the layout depends on the device instead of the window.</summary>
    public Vector2? MinTabletSize { get; init; }

    /// <summary>Raised when the layout type has changed, before the orientation is updated.</summary>
    public EngineEventWithLayoutType OnLayoutTypeChanged { get; } = new();

    public static LayoutManager? Instance
    {
        get => Stage.GetState<State>().Manager;
        private set => Stage.GetState<State>().Manager = value;
    }

    /// <summary>Resolves when the layout type is known.</summary>
    public static Promise Ready => Stage.GetState<State>().Ready;

    public static LayoutType CurrentLayoutType => Instance?._currentLayoutType ?? LayoutType.Any;

    public IObservable<Orientations> Orientation => _orientation;

    public static bool IsPortrait => Instance?._orientation.Value == Orientations.Portrait;

    public static bool IsLandscape => Instance?._orientation.Value == Orientations.Landscape;

    public static bool IsTabletLandscapeAny => IsCurrentLayoutCompatibleTo(LayoutType.TabletLandscapeAny);

    public bool IsPhone => IsCurrentLayoutCompatibleTo(LayoutType.PhoneAny);

    public bool IsTablet => IsCurrentLayoutCompatibleTo(LayoutType.TabletAny);

    /// <summary>Whether the screen has to turn for something that fills it in landscape, such as a video.</summary>
    public bool NeedAutoRotationInFullscreen => IsCurrentLayoutCompatibleTo(LayoutType.PhonePortraitAny);

    private static Vector2 ScreenSize => Stage.Running.Surface.Size;

    /// <summary>Registers the service. Called before the first scene is loaded.</summary>
    public static void Initialize() => ServiceManager.AddRecipe(static async Task<LayoutManager> () =>
    {
        await Ready;
        var manager = Instance ?? throw new InvalidOperationException("The scene has no layout manager.");
        await manager.WaitForStableLayout();
        return manager;
    });

    public static bool IsLayoutCompatible(LayoutType currentLayoutType, LayoutType componentsType)
    {
        for (LayoutType? type = currentLayoutType; type is { } found; type = found.Parent())
        {
            if (found == componentsType)
                return true;
        }

        return false;
    }

    public static bool IsCurrentLayoutCompatibleTo(LayoutType componentType) =>
        IsLayoutCompatible(CurrentLayoutType, componentType);

    /// <summary>Returns the item for the current layout type, or for the nearest more general one. Returns null if
    /// there is none.</summary>
    /// <param name="predicate">Returns the layout type of an item.</param>
    public T? GetBestCompatibleLayoutConfig<T>(IReadOnlyList<T> configs, Func<T, LayoutType> predicate)
    {
        for (LayoutType? type = _currentLayoutType; type is { } layoutType; type = layoutType.Parent())
        {
            foreach (var config in configs)
            {
                if (predicate(config) == layoutType)
                    return config;
            }
        }

        return default;
    }

    /// <summary>Updates the layout after a phone was turned or a window resized. Tablets stay tablets.</summary>
    public void RefreshLayout()
    {
        if (MinTabletSize is { } minTabletSize && _currentLayoutType != LayoutType.Any)
            SetType(GetTypeForWindow(minTabletSize));
        else if (IsPhone)
            SetType(FindNearestType(PhoneTypes, ScreenSize.X / ScreenSize.Y));
    }

    /// <summary>Sets the layout type by the size of the window, or else by the kind of device.</summary>
    public async Task DetectDeviceType()
    {
        var device = await DeviceManager.DeviceTypePromise;
        if (MinTabletSize is { } minTabletSize)
        {
            SetType(GetTypeForWindow(minTabletSize));
            return;
        }

        var shorter = Math.Min(ScreenSize.X, ScreenSize.Y);
        var longer = Math.Max(ScreenSize.X, ScreenSize.Y);
        SetType(device != DeviceType.Tablet || UsePhoneLayoutAsTabletLayout
            ? FindNearestType(PhonePortraitTypes, shorter / longer)
            : FindNearestType(TabletTypes, longer / shorter));
    }

    /// <summary>Determines the layout type, and applies it even if it hasn't changed.</summary>
    public async Task ForceRefreshLayout()
    {
        await DetectDeviceType();
        RefreshLayout();
        ApplyLayout();
    }

    protected override void WakeStep()
    {
        if (Instance.IsAlive() && Instance != this)
            Object.Destroy();
        else
            Instance = this;
    }

    protected override void StartStep() => DetectInitialLayout().LogErrors();

    protected override void UpdateStep()
    {
        var screen = (ScreenSize, Stage.Running.Surface.Density);
        if (screen == _lastScreen)
            return;
        _lastScreen = screen;
        RefreshLayout();
    }

    protected override void DestroyStep()
    {
        if (Instance == this)
            Instance = null;
    }

    private static LayoutType FindNearestType(IEnumerable<(int Ratio, LayoutType Type)> candidates, float aspect) =>
        candidates.MinBy(c => Math.Abs(c.Ratio / 1000f - aspect)).Type;

    /// <summary>Returns the type for a window: a tablet if it is wide and large enough, otherwise a phone.</summary>
    private static LayoutType GetTypeForWindow(Vector2 minTabletSize)
    {
        var aspect = ScreenSize.X / ScreenSize.Y;
        var type = FindNearestType(PhoneTypes, aspect);
        var size = ScreenSize / Stage.Running.Surface.Density;
        return IsLayoutCompatible(type, LayoutType.PhoneLandscapeAny) && size.X >= minTabletSize.X
            && size.Y >= minTabletSize.Y
            ? FindNearestType(TabletTypes, aspect)
            : type;
    }

    private async Task DetectInitialLayout()
    {
        await DetectDeviceType();
        if (MinTabletSize is not null)
            AllowAutorotationToLandscape();
        else if (IsPhone)
            LimitAutorotationToPortrait();
        else
            LimitAutorotationToLandscape();
        RefreshLayout();
        Ready.TryResolve();
    }

    private void SetType(LayoutType type)
    {
        if (type == _currentLayoutType)
            return;
        _currentLayoutType = type;
        ApplyLayout();
        var isPortrait = IsLayoutCompatible(type, LayoutType.PhonePortraitAny)
            || IsLayoutCompatible(type, LayoutType.TabletPortraitAny);
        _orientation.Value = isPortrait ? Orientations.Portrait : Orientations.Landscape;
    }

    private void ApplyLayout()
    {
        foreach (var canvas in CanvasScalers)
            Scale(canvas);
        OnLayoutTypeChanged.Raise(_currentLayoutType);
    }

    private sealed class State
    {
        public Promise Ready { get; } = new();
        public LayoutManager? Manager { get; set; }
    }
}
