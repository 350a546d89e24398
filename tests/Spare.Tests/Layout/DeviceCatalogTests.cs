/*
 * Checks how a device is classed as phone or tablet, and which rule decided it. Android devices go
 * through a catalog parsed from text with mixed line endings; the editor and iOS checks are static
 * and need none.
 */
namespace Spare.Tests;

public sealed class DeviceCatalogTests
{
    /// <summary>
    /// The first row is a header and is skipped. Of two rows for X-1 the first wins, whatever the
    /// case of the name. A row without a model is passed over.
    /// </summary>
    private readonly DeviceCatalog _catalog = new(
        "mobile,Header,H\r\nmobile,Acme,X-1,2019\r\ntablet,ACME,x-1\nMobile,Acme,X-2\nmobile,Acme\n"
        + "mobile,Acme,Chromebook 3\nmobile,Acme,X-3\r\n");

    /// <summary>
    /// X-2 is a tablet because its type is written Mobile, not mobile. The keyword Chromebook
    /// overrides a listed type. Unlisted devices are measured: 1080 / 2 = 540 is a phone, 1200 / 2
    /// = 600 a tablet, and a density of 0 gives a phone.
    /// </summary>
    [Theory]
    [InlineData("acme", "x-1", 2000, 1, DeviceType.Phone, "lookup")]
    [InlineData("Acme", "X-2", 300, 1, DeviceType.Tablet, "lookup")]
    [InlineData("ACME", "X-3", 2000, 1, DeviceType.Phone, "lookup")]
    [InlineData("Acme", "Chromebook 3", 300, 1, DeviceType.Tablet, "keyword")]
    [InlineData("Header", "H", 2000, 1, DeviceType.Tablet, "width_dp")]
    [InlineData("Other", "X-1", 1080, 2, DeviceType.Phone, "width_dp")]
    [InlineData("Other", "X-1", 1080, 1.5, DeviceType.Tablet, "width_dp")]
    [InlineData("Other", "X-1", 1200, 2, DeviceType.Tablet, "width_dp")]
    [InlineData("Other", "X-1", 1200, 0, DeviceType.Phone, "width_dp")]
    public void AnAndroidDeviceIsLookedUpBeforeItIsMeasured(
        string brand, string model, float shorterSide, float density, DeviceType type, string formula) =>
        Assert.Equal((type, formula), _catalog.DetectAndroid(brand, model, 2400, shorterSide, density));

    /// <summary>
    /// A ratio of 1920 / 1080 = 1.78 makes a phone, while 1.667 is still a tablet.
    /// </summary>
    [Theory]
    [InlineData(1920, 1080, DeviceType.Phone)]
    [InlineData(1536, 2048, DeviceType.Tablet)]
    [InlineData(1667, 1000, DeviceType.Tablet)]
    public void AWideWindowIsAPhone(float width, float height, DeviceType type) =>
        Assert.Equal((type, "aspect"), DeviceCatalog.DetectInEditor(width, height));

    [Theory]
    [InlineData("iPad", DeviceType.Tablet)]
    [InlineData("iPhone", DeviceType.Phone)]
    public void AnIosDeviceIsKnownByItsModel(string model, DeviceType type) =>
        Assert.Equal((type, "keyword"), DeviceCatalog.DetectIos(model));
}
