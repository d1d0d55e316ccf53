/*
 * Sends the pending batches with one request at a time, and decides from each response whether a
 * batch is deleted or kept for another round. Rounds start at construction, after logged events,
 * from the periodic loop or when the application pauses, and StartSendingIfIdle lets only one run
 * at a time. A round closes the current batches, sends critical ones before the others and finally
 * queues the failed ones again. Except on pause, the server must answer a ping first.
 */
namespace ConfigSdk;

// Sends the batches one after another.
public partial class AnalyticsEventSender
{
    // The status codes after which a batch is not sent again, because the service has accepted it or would reject it again.
    private static readonly int[] StatusCodesWithoutRetry = [202, 400, 409, 401];

    /// <summary>
    /// Set from just before the request until its response arrives. The batch has already left
    /// PendingBatches by then, so OnApplicationQuit finds it through this field.
    /// </summary>
    private (AnalyticsBatchQueue Queue, AnalyticsEventBatch Batch, HttpRequest Request)? _batchBeingSent;
    private bool _isSending;
    private long _sendIntervalStartMs;

    public void CheckConnectionAndSendEvents(bool onlyCritical) => StartSendingIfIdle(() => SendBatchesIfServerResponds(onlyCritical));

    public void OnApplicationPause()
    {
        // Skips the ping, relying on the server having been reached earlier in this session.
        if (_wasServerReachedInSession && Device.IsOnline)
            StartSendingIfIdle(() => SendBatches(onlyCritical: false));
    }

    /// <summary>
    /// Called when the game quits, after <see cref="OnApplicationPause"/>. Reads the response to the last batch, which would otherwise be
    /// sent again at the next start.
    /// </summary>
    public void OnApplicationQuit()
    {
        if (_batchBeingSent is not var (queue, batch, request))
            return;
        var response = Http.FindResponseReceivedOnQuit(request);
        if (response is not null)
            DeleteSentBatchOrScheduleRetry(queue, batch, response);
    }

    /// <summary>
    /// Drops the call if a round is running. It takes a delegate and not a task, so that nothing
    /// has started yet when the call is dropped.
    /// </summary>
    private void StartSendingIfIdle(Func<Task> send)
    {
        if (!_isSending)
            SendAndResetFlag().FireAndForget();

        async Task SendAndResetFlag()
        {
            // Set before the first await, so a call that follows directly already sees it.
            _isSending = true;
            try
            {
                await send();
            }
            finally
            {
                // Reset even if sending throws, since otherwise no later round could start.
                _isSending = false;
            }
        }
    }

    private async Task SendBatchesPeriodically()
    {
        while (_isCollectingEnabled)
        {
            await Async.Delay(1);
            // The interval keeps running while the device is offline, so an overdue round starts
            // at the first check after the connection returns.
            if (!Device.IsOnline || TimeCorrectionService.GetCorrectedTimeMillis() - _sendIntervalStartMs < SendIntervalMs)
                continue;
            // Until the server has been reached, event times may still be wrong. The round then
            // goes through the time correction, which sends the batches itself.
            if (_wasServerReachedInSession)
                StartSendingIfIdle(() => SendBatchesIfServerResponds(onlyCritical: false));
            else
                StartSendingIfIdle(CorrectEventTimesAndSendBatches);
        }
    }

    private void RestartSendInterval() => _sendIntervalStartMs = TimeCorrectionService.GetCorrectedTimeMillis();

    private async Task SendBatchesIfServerResponds(bool onlyCritical)
    {
        // Leaves the interval as it is, so the first event after a quiet interval is sent at the
        // next check and not a full interval later.
        if (!_nonCriticalEventQueue.HasEvents && !_criticalEventQueue.HasEvents)
            return;
        var response = await AnalyticsServerRequests.SendGetRequest("/ping");
        if (response.IsSuccess)
            await SendBatches(onlyCritical);
        else
        {
            // Delays the next attempt, so that a server with problems doesn't get a request every second.
            RestartSendInterval();
            ConfigLogger.LogWarning($"Cannot connect to server: {response.Error}");
        }
    }

    private async Task SendBatches(bool onlyCritical)
    {
        EnqueueCurrentBatch(_criticalEventQueue);
        if (!onlyCritical)
            EnqueueCurrentBatch(_nonCriticalEventQueue);
        var queue = FindQueueWithPendingBatches(onlyCritical);
        while (queue is not null)
        {
            await SendBatch(queue, queue.PendingBatches.Dequeue());
            // Rounds for critical events don't restart the interval, as they would otherwise
            // postpone the non-critical batches.
            if (!onlyCritical)
                RestartSendInterval();
            // Searched again after each batch, because critical events can be queued during the
            // request and go first.
            queue = FindQueueWithPendingBatches(onlyCritical);
        }
        // Has to wait until the loop is done. The loop runs until the queues are empty, so it
        // would send a failed batch again and again.
        RequeueFailedBatches();
    }

    private AnalyticsBatchQueue? FindQueueWithPendingBatches(bool onlyCritical)
    {
        if (_criticalEventQueue.PendingBatches.Count > 0)
            return _criticalEventQueue;
        var canSendNormal = !onlyCritical && _nonCriticalEventQueue.PendingBatches.Count > 0;
        return canSendNormal ? _nonCriticalEventQueue : null;
    }

    private async Task SendBatch(AnalyticsBatchQueue queue, AnalyticsEventBatch batch)
    {
        var request = AnalyticsServerRequests.CreateBatchRequest(batch, queue.IsForCriticalEvents, _signatureKey);
        _batchBeingSent = (queue, batch, request);
        var response = await Http.Send(request);
        _batchBeingSent = null;
        DeleteSentBatchOrScheduleRetry(queue, batch, response);
    }

    private void DeleteSentBatchOrScheduleRetry(AnalyticsBatchQueue queue, AnalyticsEventBatch batch, HttpResponse response)
    {
        // Error responses are parsed too, because the status in the body decides, not the HTTP
        // status. Without a readable answer the batch is retried.
        var answer = AnalyticsServerRequests.ParseResponse<AnalyticsBatchResponse>(response, parsesErrorResponses: true);
        if (answer is not null && StatusCodesWithoutRetry.Contains(answer.status))
        {
            ConfigLogger.Log($"Batch {batch.batch_id} processed with status {answer.status}");
            queue.DeleteBatch(batch.batch_id);
            return;
        }

        ConfigLogger.LogWarning(
            $"Failed to send {(queue.IsForCriticalEvents ? "critical " : "")}batch {batch.batch_id} with error {answer?.error ?? response.Error}"
        );
        // A timeout doesn't use up one of the attempts.
        ScheduleRetryUnlessTriedTooOften(queue, batch, countsAsAttempt: !response.IsTimeout);
    }

    private void ScheduleRetryUnlessTriedTooOften(AnalyticsBatchQueue queue, AnalyticsEventBatch batch, bool countsAsAttempt)
    {
        // Checked before counting: with a limit of 5, five failures raise the count to 5 and the
        // sixth deletes the batch. At the limit, a timeout deletes it as well.
        if (batch.FailedSendCount >= MaxSendAttempts)
        {
            queue.DeleteBatch(batch.batch_id);
            return;
        }
        if (countsAsAttempt)
            batch.FailedSendCount++;
        queue.FailedBatches.Add(batch);
    }

    private void RequeueFailedBatches()
    {
        // Critical batches keep their time and id, and their number is not limited.
        _criticalEventQueue.FailedBatches.ForEach(_criticalEventQueue.PendingBatches.Enqueue);
        _criticalEventQueue.FailedBatches.Clear();

        _nonCriticalEventQueue.FailedBatches.ForEach(RequeueNonCriticalBatchUnlessQueueIsFull);
        _nonCriticalEventQueue.FailedBatches.Clear();
    }

    private void RequeueNonCriticalBatchUnlessQueueIsFull(AnalyticsEventBatch batch)
    {
        // After a full round the queue starts out empty, so with a limit of 20 the 21st failed
        // batch is deleted.
        if (_nonCriticalEventQueue.PendingBatches.Count >= MaxSavedBatchCount)
        {
            _nonCriticalEventQueue.DeleteBatch(batch.batch_id);
            return;
        }
        // The batch moves to the current time and session before it is tried again.
        _nonCriticalEventQueue.ChangeBatchTimeAndSession(
            batch,
            TimeCorrectionService.GetCorrectedOrDeviceTimeMillis(),
            $"{_sessionProperties["sessionId"]}"
        );
        _nonCriticalEventQueue.PendingBatches.Enqueue(batch);
    }
}
