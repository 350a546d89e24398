namespace Orvo.UI.Visual;

/// <summary>The base of the framework's visible components.</summary>
public abstract class BasicUIComponent : LifecycleBehaviour;
