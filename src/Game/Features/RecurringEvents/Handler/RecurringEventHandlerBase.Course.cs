namespace RibbonRoom;

// The course of a turn: its content arrives, the player starts it, it ends, and its farewell closes it for good.
public abstract partial class RecurringEventHandlerBase
{
    public string GetContentLabel() => Config.ContentLabel;

    public void StartEvent()
    {
        RecurringEventEntity.IsStarted = true;
        EventState = EventState.Active;
        StartEventInner();
        AddEventPointsToActiveTasks();
        ReportScrollableItem();
        SaveBoard();
    }

    /// <summary>The invitation is shown: the turn begins, or else the lessons that lead into it.</summary>
    public void Begin()
    {
        SetTeaserShown();
        SetStartShown();
        if (!IsTutorialCompleted && !User.TempLevelUpPopupInfo.Set)
        {
            OnTutorialStart();
            Lessons.Invite(this);
            return;
        }
        // A lesson would wait for the level's chest, and the event with it.
        if (!IsTutorialCompleted)
            Lessons.Skip(TutorialIndex);
        StartEvent();
    }

    /// <summary>The turn ends. Who took part, or was just being taught, is told so; for all others it is gone without a word.</summary>
    public void FinishEvent(FeatureEndType featureEndType)
    {
        // The last claim ends the turn, and so does the way to its farewell.
        if (!IsProcessing && EventState == EventState.Finished)
            return;
        _wasTaught = IsTutorialRunning;
        End(featureEndType);
        if (_wasTaught)
            TutorialController.Instance.BreakOffSequence();
        // An open popup of the event goes, and the farewell takes its place.
        EventBus<RecurringEvent.FinishEventOnUpdateTick>.Raise(new(featureEndType, this));
        if (!IsJoined)
            FinishEvent();
    }

    /// <summary>The farewell has been shown: the turn is over for good.</summary>
    public void FinishEvent()
    {
        _wasTaught = false;
        FinishCompletelyInner();
        SaveBoard();
        Sleep();
        GetMasterFeatureHandler().AskCalendarAgain();
    }

    /// <summary>The content is there: the event appears where it belongs in its present state.</summary>
    protected virtual void OnReceiveContent()
    {
        LogManager.LogToAll($"Recurring Event OnReceiveAddressable started {ID}");
        IsProcessing = true;
        SetState();
        IsInitialized = true;
        if (EventState == EventState.Finished)
            End(IsAllRewardsClaimed() ? FeatureEndType.MaxReached : FeatureEndType.TimeOut);
        FinishInitialize();
        AddEventPointsToActiveTasks();
        LogManager.LogToAll($"Recurring Event OnReceiveAddressable finished {ID}");
    }

    /// <summary>A turn that the player took no part in just ends.</summary>
    protected virtual bool IsOwedFarewell(RecurringEventEntity record) => record.IsStarted;

    protected virtual void FinishCompletelyInner() => RecurringEventEntity.IsFinishedCompletely = true;

    private void End(FeatureEndType featureEndType)
    {
        IsProcessing = false;
        EventState = EventState.Finished;
        FinishEventOnUpdateTick(featureEndType);
        RemoveEventPointsFromActiveTasks();
    }

    private string PackLabel => GetContentLabel() is { Length: > 0 } label ? label : ContentDownloader.FeatureLabel(ID);

    /// <summary>The turn is yet to come, or the player too young: she may be offline when it begins for her.</summary>
    private void FetchAhead()
    {
        var isYoung = User.Level < Config.MinimumLevelForTeaserShow;
        MasterController.Instance?.ContentDownloader.AddRequest(
            new(ID, PackLabel)
            {
                ContentDownloadType = isYoung ? ContentDownloadType.Background : ContentDownloadType.SplashBackground,
                IEventTrigger = ContentDownloader.Level2GreaterCameraRequest,
                Priority = isYoung ? ContentDownloadPriority.Unimportant : ContentDownloadPriority.RecurringEventFirst,
                ContentNeededTime = Config.TeaserStartTime,
            }
        );
    }

    private void AskForContent()
    {
        var (label, downloader) = (PackLabel, MasterController.Instance.ContentDownloader);
        downloader.AddRequest(
            new(ID, label)
            {
                // Whoever has begun the event does not play without it: the board would take its items for unknown ones.
                ContentDownloadType = _recurringEventEntity is { IsStarted: true }
                    ? ContentDownloadType.SplashForce
                    : ContentDownloadType.Immediately,
                IEventTrigger = ContentDownloader.Level2GreaterCameraRequest,
                Priority = ContentDownloadPriority.RecurringEventFirst,
                ContentNeededTime = Config.TeaserStartTime,
                AutoLoad = ReceiveContent,
            }
        );
        if (!downloader.IsDownloaded(label))
            Sleep();
    }

    private void ReceiveContent()
    {
        if (LoadContent())
            OnReceiveContent();
        else
            Sleep();
    }

    /// <summary>Nobody finds the event any more. The calendar wakes it for its next turn.</summary>
    private void Sleep() => IsProcessing = IsInitialized = false;
}
