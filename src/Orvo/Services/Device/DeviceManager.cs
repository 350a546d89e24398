/*
 * Finds out at the start whether the device is a phone or a tablet, and turns the screen on
 * request. OnAwake stores the type, reports it and resolves DeviceTypePromise, on which other code
 * can wait. The two methods that limit the rotation share Rotate, which asks the host for an
 * orientation and then polls the surface until its shape fits. TrackAnalytics writes the steps of
 * a rotation to both the log and analytics.
 */
using System.Globalization;
using Orvo.Remoting.Analytics;

namespace Orvo.UI;

public enum DeviceType
{
    /// <summary>
    /// Must stay first: as the default value, it is what the DeviceType property holds until
    /// detection has run.
    /// </summary>
    NotReady,
    Phone,
    Tablet,
}

/// <summary>Reports a step in the detection of the device type, or in a change of the orientation.</summary>
public sealed class DeviceManagerEvent : ITypedEvent
{
    public string? Stage;
    public string? Message;
    // A fixed value. The app has no such timeout.
    public string Timeout = "3";
    public string? DeviceType;
    public string? Brand;
    public string? Model;
    public string? Formula;
}

/// <summary>Decides at the start whether the app uses the phone or the tablet layout, and sets the
/// orientation.</summary>
public sealed class DeviceManager : SingletonBehaviour<DeviceManager>
{
    private static readonly TimeSpan OrientationCheckInterval = TimeSpan.FromSeconds(0.1);

    /// <summary>
    /// Belongs to the stage and not to the instance, so code can wait for it without having a
    /// DeviceManager.
    /// </summary>
    public static Promise<DeviceType> DeviceTypePromise => Engine.Stage.GetState<Promise<DeviceType>>();

    public DeviceType DeviceType { get; private set; }

    private static Surface Surface => Engine.Stage.Running.Surface;

    public static void TrackAnalytics(string stage, string message)
    {
        Log.Message($"DeviceManager.TrackAnalytics, stage: {stage}, message: {message}");
        Analytics.Track(new DeviceManagerEvent { Stage = stage, Message = message });
    }

    /// <summary>
    /// The last text is a format. Rotate fills in {0} and {1} with the width and height after the
    /// screen has turned.
    /// </summary>
    public Task LimitAutorotationToPortraitOnly() =>
        Rotate(
            nameof(LimitAutorotationToPortraitOnly), SurfaceOrientation.Portrait, "Screen size",
            "Screen in portrait ({0}x{1})");

    public async Task LimitAutorotationToLandscapeOnly()
    {
        await Rotate(
            nameof(LimitAutorotationToLandscapeOnly), SurfaceOrientation.Landscape, "Screen size changed",
            "Screen in landscape: ({0}x{1})");
        TrackAnalytics(nameof(LimitAutorotationToLandscapeOnly), $"After resolved, {SurfaceOrientation.Landscape}");
    }

    protected override void OnAwake() => DetectDeviceType();

    /// <summary>Rotates the screen, and waits until it has this orientation.</summary>
    private static async Task Rotate(
        string stage, SurfaceOrientation orientation, string changeMessage, string doneMessage)
    {
        TrackAnalytics(stage, "Started");
        Engine.Stage.Running.Host.RequestOrientation(orientation);
        // Starting from zero makes the first pass report the current size. Later passes report
        // only changes, and a screen that already fits skips the loop.
        var before = Vector2.Zero;
        while (!HasOrientation(orientation))
        {
            if (Surface.Size != before)
            {
                before = Surface.Size;
                TrackAnalytics(stage, $"{changeMessage}: ({before.X}x{before.Y})");
            }

            await Task.Delay(OrientationCheckInterval, Engine.Stage.Running.Clock.Provider);
        }

        TrackAnalytics(stage, string.Format(CultureInfo.InvariantCulture, doneMessage, Surface.Width, Surface.Height));
        TrackAnalytics(stage, "Resolved");
    }

    /// <summary>
    /// Goes by the shape of the surface, so a square one, such as 1000x1000, fits both
    /// orientations. Any other orientation counts as reached at once.
    /// </summary>
    private static bool HasOrientation(SurfaceOrientation orientation) => orientation switch
    {
        SurfaceOrientation.Portrait => Surface.Height >= Surface.Width,
        SurfaceOrientation.Landscape => Surface.Width >= Surface.Height,
        _ => true,
    };

    private void DetectDeviceType()
    {
        var device = Engine.Stage.Running.Host.Device;
        // Only the host's answer decides. The sizes calculated below are just reported.
        DeviceType = device.IsTablet ? DeviceType.Tablet : DeviceType.Phone;
        var size = Surface.Size;
        Log.Message($"DeviceManager.DetectDeviceType, DeviceType: {DeviceType}, screenSize: {size}");
        // At a density of 1, an inch has 160 pixels.
        var dpi = 160 * Surface.Density;
        // The shorter side gives the same width in both orientations. For 1080x2400 at a density
        // of 3, dpi is 480, widthDp is 360 and the reported diagonal is about 5.5 inches.
        var widthDp = (int)(Math.Min(size.X, size.Y) / Surface.Density);
        Analytics.Track(new DeviceManagerEvent
        {
            Stage = nameof(DetectDeviceType),
            Message = string.Create(CultureInfo.InvariantCulture,
                $"s:({size.Length() / dpi},{size},{dpi},{widthDp},{Surface.Density}),p:{device.Platform}"),
            DeviceType = DeviceType.ToString(), Model = device.Model.ToLowerInvariant(), Formula = "width_dp",
        });
        // Comes after DeviceType is set, so that waiting code sees the same value in both places.
        // If the promise is already resolved, it keeps its first value.
        DeviceTypePromise.TryResolve(DeviceType);
    }
}
