using Backend;
using Modules.Audio;
using Modules.CloudWorkflows;
using Modules.Init;
using Ostra.Cloud.Firebase;
using Ostra.Cloud.MusicContent.Configuration;
using Tirro.Accounts;
using Tirro.Challenge;
using Tirro.EarTraining;
using Tirro.Home;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Onboarding;
using Tirro.PlayAlong;
using Tirro.Practice;
using Tirro.Settings;
using Tirro.Shell;
using Tirro.Shopify;
using Tirro.Songs;
using Tirro.Streak;
using Tirro.Tuner;
using Tirro.VideoLessons;

namespace Tirro;

/// <summary>Lists all features of the application.</summary>
internal static class Features
{
    /// <summary>Returns the features. Their order is also that of the first pages and of the menu.</summary>
    public static IReadOnlyList<Feature> All(Cloud cloud, Configuration configuration) =>
    [
        CloudFeature.Create(cloud),
        WorkflowsFeature.Create(configuration),
        AudioFeature.Entry,
        MusicFeature.Entry,
        StartFeature.Entry,
        LayersFeature.Entry,
        TutorialsFeature.Entry,
        VisibilityFeature.Entry,
        OnboardingFeature.Entry,
        KillSwitchScene.Entry,
        CommonRoutes.Entry,

        HomePage.CreateEntry(configuration),
        LearnPage.CreateEntry(configuration),
        SongsFeature.Create(configuration),
        PracticeFeature.Create(configuration),
        TunerFeature.Create(configuration),
        PlayAlongFeature.Entry,
        EarTrainingFeature.Create(configuration),
        LessonsFeature.Create(configuration),
        ProgressFeature.Create(configuration),
        StreakFeature.Entry,
        LevelsFeature.Entry,
        DailyChallengePageView.Entry,
        AccountsFeature.Entry,
        ShopFeature.Create(configuration),
        DeveloperFeature.Entry,
        SettingsPage.Entry,
    ];
}
