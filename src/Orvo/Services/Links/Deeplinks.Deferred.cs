using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Modules.Deeplinks;

public sealed partial class Deeplinks
{
    /// <summary>Returns the fingerprint of a device: a hash of eight digits for each of its properties, in the order of
    /// their names.</summary>
    internal static string FingerprintOf(IEnumerable<KeyValuePair<string, string>> properties) => string.Join('-',
        properties.OrderBy(static property => property.Key, StringComparer.Ordinal).Select(static property =>
            Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(property.Value)))[..8]));

    private static Dictionary<string, string> DeviceProperties => new()
    {
        ["language"] = CultureInfo.CurrentUICulture.TwoLetterISOLanguageName,
        ["system"] = DeviceInfo.SystemName,
        ["zone"] = $"{Stage.Running.Clock.Zone.BaseUtcOffset.TotalMinutes}",
    };

    public static string GetLocalFingerprintHash() => FingerprintOf(DeviceProperties);

    /// <summary>Returns a JSON object of the links that were opened recently on any device, by the fingerprint of that
    /// device.</summary>
    public async Task<JsonNode> GetRemoteFingerprintsAsync() =>
        (await CallEndpoint("check", []))?["links"] ?? JsonNode.Object();

    /// <summary>Returns the link that was opened on a device like this one before the app was installed, or
    /// null.</summary>
    private async Task<string?> RequestRemoteDeferredLinkAsync()
    {
        LogMessage("RequestRemoteDeferredLinkAsync");
        var fingerprint = GetLocalFingerprintHash();
        LogMessage("localFingerprintHash: " + fingerprint);
        var links = await GetRemoteFingerprintsAsync();
        LogMessage("remoteFingerprints: " + links.ToJson());
        var link = TextOf(links[fingerprint]);
        LogMessage("defferedLink: " + link);
        return link;
    }
}
