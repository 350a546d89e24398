namespace Tirro.Shell;

/// A component of a page that wants to know with what address the page was opened.
public interface IOpened
{
    void Opened(Url address);
}
