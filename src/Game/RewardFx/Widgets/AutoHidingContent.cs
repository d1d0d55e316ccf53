namespace VevazAzovaz.RewardFx;

/// <summary>Hides the children of a long page when a page is first shown, a few each frame so that no frame pays for all.</summary>
public sealed class AutoHidingContent : BaseSubscriber, IEventReceiver<MetaEvent.ContentFirstInit>
{
    public int Index;

    /// <summary>Children changed in one frame; 0 for all at once.</summary>
    public int CoroutineBundleCount;
    public Node? Content;
    public List<Node> ExtraItemsToHide = [];

    private bool _isVisible;

    public void OnEvent(MetaEvent.ContentFirstInit e) => ChangeVisibility(false, isInit: true, forceHide: false).Forget();

    public async Task ChangeVisibility(bool isVisible, bool isInit, bool forceHide)
    {
        if (!forceHide && !isInit && isVisible == _isVisible)
            return;
        LogManager.Log($"ChangeVisibility tab {Index} visible: {isVisible}");
        _isVisible = isVisible;
        ExtraItemsToHide.ForEach(item => item.SetActive(isVisible));
        if (Content is null)
            return;

        int changed = 0;
        foreach (var child in Content.Children.Reverse().ToArray().Where(child => child.IsAlive()))
        {
            child.SetActive(isVisible);
            if (CoroutineBundleCount > 0 && ++changed % CoroutineBundleCount == 0)
                await Async.NextFrame(Life);
        }

        await Async.NextFrame(Life);
        EventBus<MetaEvent.AutoHidingContentVisibilityChange>.Raise(new(isVisible, Index));
    }
}
