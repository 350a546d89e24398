using Modules.Audio;
using Orvo.Remoting.Storage;

namespace Tirro.EarTraining;

/// The band of the ear training. Each recording is unpacked when a question first needs it.
internal static class SamplerFiles
{
    public static async Task Register(IAssetProvider assets, string layouts)
    {
        foreach (var layout in (await assets.Json(layouts)).Items)
            if (SliceSampler.Get(layout["name"].AsText) is null)
                SliceSampler.Register(SliceSampler.FromJson(layout, static name => PackagedSounds.Get("ears/" + name)));
    }
}
