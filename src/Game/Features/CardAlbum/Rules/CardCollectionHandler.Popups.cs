using VevazAzovaz.RecurringEvents;

namespace VevazAzovaz.TimedFeatures;

// The album's icons, reminders, and what it has to say by itself at home.
public sealed partial class CardCollectionHandler : IFeatureIconHandler, INotificationHandler, ITutorialHandler
{
    private const long Hour = FeatureCalendarResolver.MsPerHour,
        Day = FeatureCalendarResolver.MsPerDay;

    private bool _wasTeaserRequested,
        _wasAlmostFinishedRequested;

    public TutorialIndex TutorialIndex => (TutorialIndex)(_content.Value?.MainTutorialIndex ?? 0);

    public bool IsTutorialCompleted => _player.IsTutorialStepCompleted(TutorialIndex);

    public bool IsTutorialRunning => _content.IsHere && TutorialController.Instance.SequentialMainIndex == TutorialIndex;

    public string TutorialTextTable => LocalizationTableName ?? "";

    public List<int> GetSequentialTutorialIndexes() => Content.SequentialTutorialIndexes;

    public override void OnTutorialFinished() => StartCollection();

    public string? GetIconView(IconPlace place) =>
        place switch
        {
            IconPlace.AboveHomeButton when FlyingCards.Count > 0 => "CardCollectionBoardClaimIconController",
            IconPlace.HomeBottom when _manager.ActiveCardCollectionHandler == this && CollectionState >= CardCollectionState.StartTime =>
                "CardAlbumIcon",
            _ => null,
        };

    public bool IsNotificationAvailable() =>
        _content.IsHere
        && _player.User.Level >= Album.TeaserLevel
        && CollectionState is not (CardCollectionState.ActiveNonEligible or CardCollectionState.Finished);

    public int GetNotificationCount() => 7;

    public string GetTitleKey(int index) => $"key_notif_title_{index}";

    public string GetDescKey(int index) => $"key_notif_desc_{index}";

    public string GetTitle(int index) => Text(GetTitleKey(index));

    public string GetDesc(int index) => Text(GetDescKey(index));

    public long GetDateScheduledSeconds(int index) =>
        index switch
        {
            0 => Album.StartTime + 12 * Hour + Hour / 2,
            1 => Album.EndTime - 25 * Day + Hour / 2,
            2 => Album.EndTime - 21 * Day + Hour / 2,
            3 => Album.EndTime - 14 * Day + Hour / 2,
            4 => Album.EndTime - 7 * Day + Hour / 2,
            5 => Album.EndTime - 3 * Day + Hour / 2,
            6 => Album.EndTime - 8 * Hour - Hour / 2,
            _ => 0,
        } / 1000;

    /// <summary>The next album reminds of itself beside this one.</summary>
    public string GetTag() => $"{TriggerHeader}{ID}_";

    public bool IsUseUTC() => false;

    /// <summary>Whether the album still is where that kind of popup belongs.</summary>
    internal bool IsOpenFor(PopupType popup) =>
        popup switch
        {
            PopupType.CardCollectionTeaser => CollectionState == CardCollectionState.ActiveEligiblyOnlyTeaser,
            PopupType.CardCollectionStart => CollectionState == CardCollectionState.StartTime,
            PopupType.CardCollectionAlmostFinished => IsActive,
            _ => IsStarted && !AlbumEntity.IsFinishedCompletely,
        };

    /// <summary>Queues the first popup that is due.</summary>
    private void ArrangePopups()
    {
        if (TryOpenFinishPopup() || TryOpenAlmostFinishedPopup())
            return;
        if (CollectionState == CardCollectionState.StartTime)
            PopupManager.EnqueueCardCollection(this, PopupType.CardCollectionStart);
        else if (CollectionState == CardCollectionState.ActiveEligiblyOnlyTeaser && !AlbumEntity.IsTeaserShown && !_wasTeaserRequested)
        {
            _wasTeaserRequested = true;
            PopupManager.EnqueueCardCollection(this, PopupType.CardCollectionTeaser);
        }
    }

    private bool TryOpenFinishPopup()
    {
        if (!IsCollectionFinished || !IsStarted || AlbumEntity.IsFinishedCompletely)
            return false;
        PopupManager.EnqueueCardCollection(this, PopupType.CardCollectionMain);
        return true;
    }

    private bool TryOpenAlmostFinishedPopup()
    {
        if (
            _wasAlmostFinishedRequested
            || !IsActive
            || AlbumEntity.IsAlmostFinishShown
            || DateUtils.CurrentMillisecond() <= Album.AlmostEndTime
        )
            return false;
        _wasAlmostFinishedRequested = true;
        PopupManager.EnqueueCardCollection(this, PopupType.CardCollectionAlmostFinished);
        return true;
    }
}
