namespace Tirro.Shell;

/// <summary>The model of the menu, which is empty, since the menu has no state to show.</summary>
public readonly record struct MainMenuViewModel;

/// <summary>The events that the menu raises when the learner wants to close it, or to read about the
/// application.</summary>
public readonly record struct MainMenuSceneData(SceneEvent OnDismiss, SceneEvent OnAbout);

/// <summary>The common base of the menu's view and of its content.</summary>
public abstract class MainMenuViewViewLink : ReactiveLink<MainMenuViewModel, MainMenuSceneData>;
