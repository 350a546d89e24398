using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Storage;
using Orvo.UI;

namespace Orvo.Templating;

/// <summary>Builds scene objects from the templates among the app's content.</summary>
public sealed class TemplateHelper : SingletonServiceBehaviour<TemplateHelper>
{
    private const string CommonEnding = ".xml";
    private const string PhoneEnding = "-phone.xml";
    private const string TabletEnding = "-tablet.xml";

    /// <summary>Registers the service. Called before the first scene is loaded.</summary>
    public static void Initialize() => ServiceManager.AddRecipe(Recipe);

    public static async Task<TemplateHelper> Recipe() => await InternalReadyPromiseForServiceManager;

    /// <summary>Builds objects from exactly this file.</summary>
    public Promise<SceneObject> LoadTemplate(string path, IReadOnlyDictionary<string, string>? parameters = null)
    {
        var values = parameters?.ToLookup(static p => p.Key, static p => p.Value);
        return Templates().Then(provider => provider.Text(path)).Then(text => Template.HydrateFrom(text, null, values));
    }

    /// <summary>Builds objects from the file's variant for phones or tablets, or from the file itself if there is
    /// none.</summary>
    public Promise<SceneObject> LoadTemplateDeviceSpecific(string path, ILookup<string, string>? parameters = null) =>
        Templates().Then(provider => LoadTemplateDeviceSpecificXml(provider, path).PromiseOnMainThread())
            .Then(text => Template.HydrateFrom(text, null, parameters));

    /// <summary>Loads the text of the first variant that can be read. If none can, throws the first error.</summary>
    public static async Task<string> LoadTemplateDeviceSpecificXml(IAssetProvider provider, string path)
    {
        Exception? firstError = null;
        foreach (var candidate in GetCandidates(path))
        {
            try
            {
                return await provider.Text(candidate);
            }
            catch (Exception error)
            {
                firstError ??= error;
            }
        }

        throw firstError ?? new FileNotFoundException(path);
    }

    /// <summary>Returns the path of the variant for a kind of device, then that of the file for all devices.</summary>
    private static string[] GetCandidates(string path)
    {
        foreach (var variant in new[] { PhoneEnding, TabletEnding })
        {
            if (path.EndsWith(variant, StringComparison.Ordinal))
                return [path, path.Replace(variant, CommonEnding)];
        }

        return [path.Replace(CommonEnding, IsPhoneLayout ? PhoneEnding : TabletEnding), path];
    }

    /// <summary>Whether the current layout is that of a phone. Can change when the window is resized.</summary>
    private static bool IsPhoneLayout => LayoutManager.CurrentLayoutType == LayoutType.Any
        ? DeviceManager.Instance?.DeviceType == DeviceType.Phone
        : LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneAny);

    private static Promise<AssetProviderObject> Templates() =>
        ServiceManager.Get<IAssetConfiguration>().Then(static configuration => configuration.TemplatesAssets);
}
