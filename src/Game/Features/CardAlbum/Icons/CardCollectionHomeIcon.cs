/*
 * Shows the album's countdown and a badge for new cards on the home screen, and leads to the start
 * popup or the main popup when clicked. UpdateTick refreshes both, but touches the badge only when
 * the news differs from what _hasNewCards remembers.
 */
namespace RibbonRoom;

/// <summary>The way to the album at home, with a badge for as long as it holds cards that nobody has looked at.</summary>
public sealed class CardCollectionHomeIcon : BaseHomeIcon
{
    public CountdownBackgroundController Countdown = null!;

    private bool _hasNewCards;

    private CardCollectionHandler Album => (CardCollectionHandler)Feature!;

    public void OpenPopup()
    {
        if (Album.CollectionState == CardCollectionState.StartTime && !Album.IsTutorialRunning)
            PopupManager.Open<CardCollectionStartPopup>(popup => popup.Initialize(Album));
        else
            PopupManager.Open<CardCollectionMainPopup>(popup => popup.Initialize(Album));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += OpenPopup;
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (Album.IsCollectionFinished)
            Countdown.ArrangeFinished();
        else
            Countdown.SetCountdownOnly2TimeScope(Math.Max(0, Album.RemainingTime));
        // A finished collection counts as having no news, whatever cards were left unseen. When
        // the values differ, flipping the field gives the new one.
        if ((!Album.IsCollectionFinished && Album.AlbumEntity.HasNewCards()) == _hasNewCards)
            return;
        _hasNewCards = !_hasNewCards;
        NotificationBadge?.ShowNews(_hasNewCards);
    }
}
