using Modules.Audio;
using Orvo.Remoting.Storage;

namespace Tirro.EarTraining;

/// <summary>The band of the ear training.</summary>
internal static class SamplerFiles
{
    /// <summary>The recordings are unpacked from now on, so that the first question doesn't wait for them.</summary>
    public static async Task Register(IAssetProvider assets, string layouts)
    {
        foreach (var layout in (await assets.Json(layouts)).Items)
        {
            if (SliceSampler.Get(layout["name"].AsText) is null)
            {
                var sampler = SliceSampler.FromJson(layout, static name => PackagedSounds.Get("ears/" + name));
                SliceSampler.Register(sampler);
                Task.Run(sampler.InitAudioData).LogErrors();
            }
        }
    }
}
