namespace Spare;

/// <summary>Decides whether a mobile device is a phone or a tablet, and names the rule that decided.</summary>
public sealed class DeviceCatalog
{
    private const float EditorTabletAspectRatioThreshold = 1.667f;
    private const int MinTabletWidthDp = 600;

    private readonly Dictionary<(string Brand, string Model), DeviceType> _deviceRecords = [];

    /// <param name="text">A header, and a line "class,brand,model" for each device. Only the class "mobile" is a phone.
    /// The first line of a device counts.</param>
    public DeviceCatalog(string text = "")
    {
        foreach (var line in text.Split(["\r\n", "\n"], StringSplitOptions.None).Skip(1))
        {
            if (line.Split(',') is [var deviceClass, var brand, var model, ..])
                _deviceRecords.TryAdd(Key(brand, model), TypeOf(isTablet: deviceClass != "mobile"));
        }
    }

    /// <summary>Decides by the shape of the window in which a developer tries the app.</summary>
    public static (DeviceType Type, string Formula) DetectInEditor(float width, float height) =>
        (TypeOf(Math.Max(width, height) / Math.Min(width, height) <= EditorTabletAspectRatioThreshold), "aspect");

    public static (DeviceType Type, string Formula) DetectIos(string model) =>
        (TypeOf(model.Contains("ipad", StringComparison.OrdinalIgnoreCase)), "keyword");

    /// <param name="density">The pixels per logical pixel. If it is 0, an unknown device is a phone.</param>
    public (DeviceType Type, string Formula) DetectAndroid(
        string brand, string model, float width, float height, float density)
    {
        if (model.Contains("chromebook", StringComparison.OrdinalIgnoreCase))
            return (DeviceType.Tablet, "keyword");
        if (_deviceRecords.TryGetValue(Key(brand, model), out var type))
            return (type, "lookup");
        return (TypeOf(density > 0 && Math.Min(width, height) / density >= MinTabletWidthDp), "width_dp");
    }

    private static DeviceType TypeOf(bool isTablet) => isTablet ? DeviceType.Tablet : DeviceType.Phone;

    private static (string Brand, string Model) Key(string brand, string model) =>
        (brand.ToLowerInvariant(), model.ToLowerInvariant());
}
