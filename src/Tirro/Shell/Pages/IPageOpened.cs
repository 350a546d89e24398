namespace Tirro.Shell;

/// <summary>Implemented by components that need the URL with which their page was opened.</summary>
public interface IPageOpened
{
    void Opened(Url url);
}

/// <summary>Implemented by components that handle "back" within their page.</summary>
public interface IBackHandler
{
    /// <summary>Goes one step back within the page. False if the page itself should be left.</summary>
    bool StepBack();
}
