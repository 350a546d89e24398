using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Storage;
using Orvo.UI;

namespace Orvo.Templating;

/// <summary>Makes objects from the templates that come as content.</summary>
public sealed class TemplateHelper : SingletonServiceBehaviour<TemplateHelper>
{
    private const string Ending = ".xml";
    private const string Phone = "-phone.xml";
    private const string Tablet = "-tablet.xml";

    /// <summary>Before the first scene.</summary>
    public static void Initialize() => ServiceManager.AddRecipe(Recipe);

    public static async Task<TemplateHelper> Recipe() => await InternalReadyPromiseForServiceManager;

    /// <summary>Exactly this file.</summary>
    public Promise<SceneObject> LoadTemplate(string path, IReadOnlyDictionary<string, string>? parameters = null)
    {
        var values = parameters?.ToLookup(static p => p.Key, static p => p.Value);
        return Templates().Then(provider => provider.Text(path)).Then(text => Template.HydrateFrom(text, null, values));
    }

    /// <summary>The one for this kind of screen, if there is one.</summary>
    public Promise<SceneObject> LoadTemplateDeviceSpecific(string path, ILookup<string, string>? parameters = null) =>
        Templates().Then(provider => LoadTemplateDeviceSpecificXml(provider, path).PromiseOnMainThread())
            .Then(text => Template.HydrateFrom(text, null, parameters));

    /// <summary>The first failure counts where no variant can be read.</summary>
    public static async Task<string> LoadTemplateDeviceSpecificXml(IAssetProvider provider, string path)
    {
        Exception? first = null;
        foreach (var candidate in Candidates(path))
        {
            try
            {
                return await provider.Text(candidate);
            }
            catch (Exception error)
            {
                first ??= error;
            }
        }

        throw first ?? new FileNotFoundException(path);
    }

    private static string[] Candidates(string path)
    {
        foreach (var variant in new[] { Phone, Tablet })
        {
            if (path.EndsWith(variant, StringComparison.Ordinal))
                return [path, path.Replace(variant, Ending)];
        }

        return [path.Replace(Ending, LooksLikePhone ? Phone : Tablet), path];
    }

    /// <summary>At this moment, for a window may have become large since the start.</summary>
    private static bool LooksLikePhone => LayoutManager.CurrentLayoutType == LayoutType.Any
        ? DeviceManager.Instance?.DeviceType == DeviceType.Phone
        : LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneAny);

    private static Promise<AssetProviderObject> Templates() =>
        ServiceManager.Get<IAssetConfiguration>().Then(static configuration => configuration.TemplatesAssets);
}
