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

/// <summary>A page with tabs, whose pictures tell which one is open.</summary>
public abstract class BaseTabPageController : BasePageController
{
    public List<Picture> TabImages = [];
    public Sprite? ActiveBackgroundImage;
    public Sprite? DeactiveBackgroundImage;

    public int CurrentTab { get; private set; }

    public virtual void TabClick(int tabNumber)
    {
        SoundHapticRaiser.RaiseButtonPress();
        SwitchTabs(tabNumber);
    }

    protected void SwitchTabs(int tabNumber)
    {
        (TabImages[CurrentTab].Sprite, TabImages[tabNumber].Sprite) = (DeactiveBackgroundImage, ActiveBackgroundImage);
        CurrentTab = tabNumber;
    }
}
