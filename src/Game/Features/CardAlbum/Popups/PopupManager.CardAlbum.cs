namespace VevazAzovaz.Popups;

// The popups of the card album. A queued one carries the album's number, by which the album withdraws it.
public static partial class PopupManager
{
    /// <param name="kind">One of the album's kinds of popup.</param>
    public static void ShowCardCollection(CardCollectionHandler album, PopupType kind) =>
        ShowNow(kind, () => Factory.ShowCardCollectionPopup(album, kind, isUserClick: true));

    /// <param name="follows">The popup before it leads there.</param>
    public static void EnqueueCardCollection(CardCollectionHandler album, PopupType kind, bool follows = false)
    {
        var request = PopupRequestFactory.CreateEnqueuePopupRequestAutoPopup(
            kind,
            () => Factory.ShowCardCollectionPopup(album, kind, isUserClick: false),
            // The album may have moved on while the request waited.
            () => album.IsOpenFor(kind)
        );
        request.ComesByItself = !follows;
        if (kind == PopupType.CardCollectionStart && !album.IsTutorialCompleted)
            request.Lesson = album.TutorialIndex;
        request.OriginLocation = LocationHandler.Get().AddLocationSelf<CardCollectionLocation>().SetFeatureID(album.ID);
        Enqueue(request);
    }
}

public sealed partial class PopupFactory
{
    public void ShowCardCollectionPopup(CardCollectionHandler album, PopupType kind, bool isUserClick)
    {
        _ = kind switch
        {
            PopupType.CardCollectionTeaser => Open<CardCollectionTeaserPopup>(),
            PopupType.CardCollectionStart => Open<CardCollectionStartPopup>(),
            PopupType.CardCollectionAlmostFinished => Open<CardCollectionAlmostFinishedPopup>(),
            PopupType.CardCollectionCardPackReward => Open<CardCollectionCardPackRewardPopup>(),
            PopupType.CardCollectionJokerCard => Open<CardCollectionJokerRewardPopup>(),
            PopupType.CardCollectionStarStore => Open<CardCollectionStarStorePopup>(),
            PopupType.CardCollectionInfo => Open<CardCollectionInfoPopup>(),
            PopupType.CardCollectionProbability => Open<CardCollectionCardProbabilityPopup>(),
            _ => Open<CardCollectionMainPopup>(),
        };

        BasePopup? Open<T>()
            where T : CardCollectionPopup => Show<T>(isUserClick, popup => popup.Initialize(album));
    }
}
