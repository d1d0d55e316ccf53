namespace ConfigSdk;

// Corrects the times of events that were logged while the device clock was wrong.
public partial class AnalyticsEventSender
{
    /// <summary>
    /// Waits for the time service. If the server's time is known, corrects the times of the waiting batches and sends them.
    /// </summary>
    private async Task CorrectEventTimesAndSendBatches()
    {
        await Async.WaitUntil(TimeCorrectionService.IsInitialized);
        var session = TimeCorrectionService.GetCurrentSessionTimes();
        SetSessionOfNewEvents(session);
        AnalyticsBatchQueue[] queues = [_criticalEventQueue, _nonCriticalEventQueue];
        CorrectTimesOfCurrentBatches(queues, session);
        if (!session.isSessionOnline || TimeCorrectionService.ActiveHandler is not { } clock)
            return;
        var canEventsWaitForNextInterval = queues.All(queue => queue.PendingBatches.Count == 0);
        if (canEventsWaitForNextInterval)
        {
            RestartSendInterval();
            return;
        }

        var previousSessions = await clock.FetchServerTimeAndCorrectPreviousSessions();
        CorrectTimesOfPendingBatches(queues, [.. previousSessions, session]);
        await SendBatchesIfServerResponds(onlyCritical: false);
    }

    private void SetSessionOfNewEvents(SessionTimesOnAllClocks session)
    {
        _wasDeviceClockChanged = TimeCorrectionService.WasDeviceClockChanged();
        _wasServerReachedInSession = session.isSessionOnline;
        _sessionProperties["isSessionOnline"] = _wasServerReachedInSession;
        _sessionProperties["sessionId"] = session.sessionId;
    }

    private static void CorrectTimesOfCurrentBatches(AnalyticsBatchQueue[] queues, SessionTimesOnAllClocks session)
    {
        foreach (var queue in queues)
        {
            // This method runs every second while the server doesn't answer, but must rewrite the batch only once.
            var isFromOtherSession = queue.CurrentBatch.session_id != session.sessionId;
            if (session.isSessionOnline || isFromOtherSession)
                queue.ChangeBatchTimeAndSession(queue.CurrentBatch, (long)(session.calculatedTime * 1000), session.sessionId);
        }
    }

    private static void CorrectTimesOfPendingBatches(AnalyticsBatchQueue[] queues, List<SessionTimesOnAllClocks> sessions)
    {
        foreach (var queue in queues)
        foreach (var batch in queue.PendingBatches)
        {
            var correctionSeconds = sessions.Find(session => session.sessionId == batch.session_id).sessionTimeCorrection;
            if (Math.Abs(correctionSeconds) > 1)
                queue.ChangeBatchTimeAndSession(batch, batch.batch_ts + (long)(correctionSeconds * 1000), batch.session_id);
        }
    }
}
