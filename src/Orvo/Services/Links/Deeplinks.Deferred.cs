using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Modules.Deeplinks;

/// <summary>Whoever opened a link before they had the application can find its page at the first start: the service
/// keeps it by what a browser and the application both know of the device.</summary>
public sealed partial class Deeplinks
{
    /// <summary>Eight digits for each property, in the order of the names.</summary>
    internal static string FingerprintOf(IEnumerable<KeyValuePair<string, string>> properties) => string.Join('-',
        properties.OrderBy(static property => property.Key, StringComparer.Ordinal).Select(static property =>
            Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(property.Value)))[..8]));

    private static Dictionary<string, string> DeviceProperties => new()
    {
        ["language"] = CultureInfo.CurrentUICulture.TwoLetterISOLanguageName,
        ["system"] = DeviceFacts.SystemName,
        ["zone"] = $"{Stage.Running.Clock.Zone.BaseUtcOffset.TotalMinutes}",
    };

    public static string GetLocalFingerprintHash() => FingerprintOf(DeviceProperties);

    /// <summary>The pages of links that were opened lately, by the fingerprint of the device.</summary>
    public async Task<JsonNode> GetRemoteFingerprintsAsync() =>
        (await CallEndpoint("check", []))?["links"] ?? JsonNode.Object();

    /// <summary>None if no link was opened on a device like this one.</summary>
    private async Task<string?> RequestRemoteDeferredLinkAsync()
    {
        Note("RequestRemoteDeferredLinkAsync");
        var fingerprint = GetLocalFingerprintHash();
        Note("localFingerprintHash: " + fingerprint);
        var links = await GetRemoteFingerprintsAsync();
        Note("remoteFingerprints: " + links.ToJson());
        var link = TextOf(links[fingerprint]);
        Note("defferedLink: " + link);
        return link;
    }
}
