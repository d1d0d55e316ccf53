namespace VevazAzovaz.Screens;

/// <summary>A page of the home screen. What is long on any page hides as the first one is shown.</summary>
public abstract class BasePageController : BaseSubscriber
{
    public int PageIndex;

    private bool _isFirstInitCompleted;

    /// <summary>Only the first call counts.</summary>
    public void TrySendContentFirstIndexEvent()
    {
        if (_isFirstInitCompleted)
            return;
        _isFirstInitCompleted = true;
        EventBus<MetaEvent.ContentFirstInit>.Raise(new(PageIndex));
    }
}
