namespace Tirro.Shell;

/// <summary>Empty: the menu has no state to show.</summary>
public readonly record struct MainMenuViewModel;

public readonly record struct MainMenuSceneData(SceneEvent OnDismiss, SceneEvent OnAbout);

public abstract class MainMenuViewViewLink : ReactiveLink<MainMenuViewModel, MainMenuSceneData>;
