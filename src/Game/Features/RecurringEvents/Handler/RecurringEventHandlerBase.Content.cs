namespace RibbonRoom;

// Loads the event's content as soon as it is downloaded.
public abstract partial class RecurringEventHandlerBase
{
    private void RequestContentPack()
    {
        var isAvailable = _contentPack.Request(ScheduledRun, HasEventStarted, OnContentDownloaded);
        if (!isAvailable)
            DeactivateEvent();
    }

    private void OnContentDownloaded()
    {
        var isLoaded = TryLoadContent();
        if (isLoaded)
            OnContentLoaded();
        else
            DeactivateEvent();
    }

    /// <summary>Loads the event's content if necessary, also between event runs. Returns true if the content is available.</summary>
    public bool EnsureContentLoaded() => _content != null || TryLoadContent();

    // The sprite is part of the event's content, which may not be loaded yet if the event is inactive.
    public Sprite? FindCurrencySprite() => EnsureContentLoaded() ? (this as IEventWithOwnCurrency)?.GetEventCurrencySprite() : null;

    private bool TryLoadContent()
    {
        _content = ReadEventContent(ScheduledRun.ContentLabel);
        return _content != null;
    }
}
