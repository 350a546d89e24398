using Modules.Audio;
using Orvo.Remoting.Storage;

namespace Tirro.EarTraining;

/// <summary>Loads the instruments of the ear training.</summary>
internal static class SamplerFiles
{
    /// <summary>Registers the instruments. Their recordings are decoded in the background, so that the first question
    /// needn't wait.</summary>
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
