/*
 * Registers two pages: the tuner, built when its lambda is called, with its definition and assets
 * taken from the configuration and its completed and skipped events passed to Progression, and the
 * page for choosing a tuning.
 */
using Modules.Init;
using Tirro.Shell;

namespace Tirro.Tuner;

/// <summary>The pages to tune the instrument, and to choose its tuning.</summary>
internal static class TunerFeature
{
    public static Feature Create(Configuration configuration) => new()
    {
        Pages =
        [
            new("tune", "Tune", () => TunePageScene.Build(new()
            {
                TunerDefinition = configuration.TunerDefinition, Assets = configuration.Content.ContentAssets,
                OnTuningCompleted = { Progression.Complete },
                OnSkipTuningLesson = { Progression.Skip },
            })) { Icon = "tuner", GrowsWithWindow = true },
            TuningSettingsPage.Entry,
        ],
    };
}
