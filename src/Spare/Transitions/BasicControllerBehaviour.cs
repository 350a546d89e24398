namespace Orvo.UI;

/// <summary>The base of controllers that are views themselves.</summary>
public abstract class BasicControllerBehaviour : View;
