namespace VevazAzovaz.RecurringEvents;

// The course of a turn: its content arrives, the player starts it, it ends, and its farewell closes it for good.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>The old turn keeps its own look until it is settled.</summary>
    public string GetAddressableLabel() =>
        IsNewCycleArrivedSession && _recurringEventEntity?.AddressableLabel is { Length: > 0 } old ? old : ModelData.AddressableLabel;

    public virtual void StartEvent()
    {
        RecurringEventEntity.IsStarted = true;
        EventState = EventState.Active;
        StartEventInner();
        SendScrollableItemFirebaseEvent();
        EventBus<RecurringEvent.ActivateEvent>.Raise(new(ID));
        SaveBoard();
    }

    /// <summary>The turn ends. What is still owed to the player is settled as the farewell opens.</summary>
    public void FinishEvent(FeatureEndType featureEndType)
    {
        // The last claim ends the turn, and so does the way to its farewell.
        if (!IsProcessing && EventState == EventState.Finished)
            return;
        End(featureEndType);
        if (!IsOwedFarewell(RecurringEventEntity))
        {
            FinishEvent();
            return;
        }
        EventBus<RecurringEvent.FinishEventOnUpdateTick>.Raise(new(featureEndType, this));
        if (featureEndType == FeatureEndType.TimeOut)
            EnqueueGenericPopupFinishTimeout();
    }

    /// <summary>The farewell has been shown: the turn is over for good.</summary>
    public void FinishEvent()
    {
        PopupManager.RemoveRecurringEventLocationPopupRequests(ID);
        FinishCompletelyInner();
        SaveBoard();
        if (!IsNewCycleArrivedSession)
            Sleep();
    }

    /// <summary>Runs when the farewell's turn has come: pays what the gathered points still cover, and opens it.</summary>
    public virtual void OnTimeoutFinish() => ShowGenericPopup(false, false);

    /// <summary>Runs when the farewell of a turn whose last step was claimed opens.</summary>
    public virtual void OnMaxReachedFinish() => ShowGenericPopup(false, false);

    public override void Disable() => boardEntity.FeatureEntity?.RecurringEventEntities?.RemoveAll(record => record?.ID == ID);

    /// <summary>The content is there: the event appears where it belongs in its present state.</summary>
    protected virtual void OnReceiveAddressable()
    {
        ActivateProcessing();
        SetState();
        InitializeItemRewardConversion();
        IsInitialized = true;
        if (_oldTurnWaitsForFarewell)
            FinishEvent(FeatureEndType.TimeOut);
        else if (EventState == EventState.Finished)
            End(IsAllRewardsClaimed() ? FeatureEndType.MaxReached : FeatureEndType.TimeOut);
        FinishInitialize();
        ArrangePopups();
    }

    /// <summary>A turn that the player took no part in just ends.</summary>
    protected virtual bool IsOwedFarewell(RecurringEventEntity record) => record.IsStarted;

    protected virtual void FinishCompletelyInner() => RecurringEventEntity.IsFinishedCompletely = true;

    private void End(FeatureEndType featureEndType)
    {
        IsProcessing = false;
        EventState = EventState.Finished;
        FinishEventOnUpdateTick(featureEndType);
    }

    /// <summary>Time has run out for a player who was still being taught.</summary>
    private void FinishEventOnTutorialActive()
    {
        End(FeatureEndType.TimeOut);
        EventBus<RecurringEvent.FinishEventOnUpdateTick>.Raise(new(FeatureEndType.TimeOut, this));
        if (IsTutorialRunning)
            EventBus<MetaEvent.ForceFinishSequentialSteps>.Raise(new());
        EnqueueGenericPopupFinishTimeout();
    }

    private void LoadContent()
    {
        var (label, downloader) = (GetAddressableLabel(), MasterController.Instance.AddressableDownloader);
        if (label == "")
            label = AddressableDownloader.FeatureLabel(ID);
        downloader.AddRequest(
            new(ID, label)
            {
                // Whoever has begun the event does not play without it: the board would take its items for unknown ones.
                AddressableDownloadType = _recurringEventEntity is { IsStarted: true }
                    ? AddressableDownloadType.SplashForce
                    : AddressableDownloadType.Immediately,
                IEventTrigger = nameof(AddressableEvents.Level2GreaterCameraRequest),
                Priority = AddressableDownloadPriority.RecurringEventFirst,
                AddressableNeededTime = ModelData.TeaserStartTime,
                AutoLoad = ReceiveContent,
            }
        );
        if (!downloader.IsDownloaded(label))
            Sleep();
    }

    private void ReceiveContent()
    {
        if (GetBaseConfig().LoadAddressable(GetAddressableLabel()))
            OnReceiveAddressable();
        else
            Sleep();
    }

    /// <summary>Nobody finds the event any more. The calendar wakes it for its next turn.</summary>
    private void Sleep() => IsProcessing = IsInitialized = false;
}
