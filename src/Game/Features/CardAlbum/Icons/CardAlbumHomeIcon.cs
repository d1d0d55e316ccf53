/*
 * Opens the album from its home icon, and checks every frame whether the countdown and the badge
 * are still right.
 */
namespace RibbonRoom;

/// <summary>The album's home icon, with a badge for cards that the player has not looked at.</summary>
public sealed class CardAlbumHomeIcon : BaseHomeIcon
{
    public FeatureCountdownView Countdown = null!;

    private bool _hasNewCards;

    private CardAlbum Album => (CardAlbum)Feature!;

    public void OpenAlbum()
    {
        // While the tutorial runs, the album itself opens even in the StartTime state, instead of
        // the start popup.
        if (Album.AlbumState == CardAlbumState.StartTime && !Album.IsTutorialRunning)
            PopupManager.Open<CardAlbumStartPopup>(popup => popup.Initialize(Album));
        else
            PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Album));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += OpenAlbum;
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (Album.IsAlbumFinished)
            Countdown.ShowFinishedText();
        else
            Countdown.UpdateZeroPaddedCountdownText(Math.Max(0, Album.MsUntilEnd));
        // A finished album counts as having no new cards, so its badge disappears when the album
        // ends.
        var hasNewCards = !Album.IsAlbumFinished && Album.AlbumEntity.HasNewCards();
        // The badge is touched only on a change. The field starts as false, so nothing happens
        // until the first new card.
        if (hasNewCards == _hasNewCards)
            return;
        _hasNewCards = hasNewCards;
        NotificationBadge?.SetDotShown(_hasNewCards);
    }
}
