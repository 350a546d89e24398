namespace Orvo.UI.Visual;

/// <summary>The base of the controls.</summary>
public abstract class BasicUIComponent : LifecycleBehaviour;
