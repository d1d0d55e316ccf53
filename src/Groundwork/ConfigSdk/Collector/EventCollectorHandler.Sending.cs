/*
 * Sends waiting batches to the event server, critical ones before normal ones and one request at a
 * time. The periodic loop, a full batch, a critical event and a pause all go through
 * `StartSendingIfIdle`, which drops the call if a run is in progress. A run moves the current
 * batches into the queues, sends until nothing is left and then queues the failed batches again.
 * Until the session is online, the loop runs `CorrectTimesAndSendBatches` instead, which corrects
 * the batch times before it sends. A batch stays saved until its response is handled, so it can be
 * loaded again after an interrupted run.
 */
namespace ConfigSdk;

// Sends the batches one after another.
public partial class EventCollectorHandler
{
    // The status codes after which a batch is not sent again. They include rejections, because the result would be the same.
    private static readonly int[] StatusCodesWithoutRetry = [202, 400, 409, 401];

    /// <summary>
    /// Set from before the request until its response has come. The batch has already left
    /// `PendingBatches` by then, so `OnQuit` can only find it here.
    /// </summary>
    private (EventBatchQueue Queue, EventBatch Batch, HttpRequest Request)? _batchBeingSent;
    private bool _isSending;
    /// <summary>
    /// Also moves on after a failed ping, but not after batches sent in a run for critical ones
    /// only, so these don't put off the normal batches.
    /// </summary>
    private long _lastSendTime;

    public void CheckConnectionAndSendEvents(bool onlyCritical) => StartSendingIfIdle(() => PingAndSendBatches(onlyCritical));

    /// <summary>
    /// Sends without a ping first. Does nothing if the session or the device is offline.
    /// </summary>
    public void OnPause()
    {
        if (_isSessionOnline && Device.IsOnline)
            StartSendingIfIdle(() => SendBatches(onlyCritical: false));
    }

    /// <summary>
    /// Reads the response to the last batch, because no further frame will do so. Otherwise the batch would be sent again at the next
    /// start. The game calls <see cref="OnPause"/> before.
    /// </summary>
    public void OnQuit()
    {
        if (_batchBeingSent is not var (queue, batch, request))
            return;
        var response = Http.FindArrivedResponse(request);
        // If no response has arrived, the batch stays saved, and `LoadStoredBatches` queues it
        // again at the next start.
        if (response is not null)
            DeleteSentBatchOrScheduleRetry(queue, batch, response);
    }

    /// <summary>
    /// A call during a run is dropped, not remembered. The local function runs up to its first
    /// await before this method returns, so the next caller already finds the flag set.
    /// </summary>
    private void StartSendingIfIdle(Func<Task> send)
    {
        if (!_isSending)
            SendAndResetFlag().FireAndForget();

        async Task SendAndResetFlag()
        {
            _isSending = true;
            try
            {
                await send();
            }
            finally
            {
                // Also runs if sending throws. Otherwise the flag would stay set and no later run
                // could start.
                _isSending = false;
            }
        }
    }

    private async Task SendPeriodically()
    {
        while (_isEnabled)
        {
            await Async.Delay(1);
            // With an interval of 120,000, a send at 1,000,000 allows the next one from 1,120,000
            // on.
            if (!Device.IsOnline || TimeCorrectionService.GetTimeMillis() - _lastSendTime < SendIntervalMs)
                continue;
            if (_isSessionOnline)
                StartSendingIfIdle(() => PingAndSendBatches(onlyCritical: false));
            else
                StartSendingIfIdle(CorrectTimesAndSendBatches);
        }
    }

    private async Task PingAndSendBatches(bool onlyCritical)
    {
        // `_lastSendTime` stays unchanged here, so the loop checks again after its next delay, and
        // a new event needn't wait for another whole interval.
        if (!_normalQueue.HasEvents && !_criticalQueue.HasEvents)
            return;
        var response = await EventServerRequests.SendGetRequest("/ping");
        if (response.IsSuccess)
            await SendBatches(onlyCritical);
        else
        {
            // Delays the next attempt, so that a server with problems doesn't get a request every second.
            _lastSendTime = TimeCorrectionService.GetTimeMillis();
            ConfigLogger.LogWarning($"Cannot connect to server: {response.Error}");
        }
    }

    private async Task SendBatches(bool onlyCritical)
    {
        // Batches that aren't full are sent too, so few events don't wait until a batch fills up.
        EnqueueCurrentBatch(_criticalQueue);
        if (!onlyCritical)
            EnqueueCurrentBatch(_normalQueue);
        var queue = FindQueueToSend(onlyCritical);
        // The queue is chosen anew after each send, because events can be logged during the await.
        // If two normal batches wait and a critical one is queued while the first is sent, the
        // critical one goes before the second. Failed batches are set aside in `FailedBatches`, so
        // they can't keep this loop running.
        while (queue is not null)
        {
            await SendBatch(queue, queue.PendingBatches.Dequeue());
            if (!onlyCritical)
                _lastSendTime = TimeCorrectionService.GetTimeMillis();
            queue = FindQueueToSend(onlyCritical);
        }
        RequeueFailedBatches();
    }

    private EventBatchQueue? FindQueueToSend(bool onlyCritical)
    {
        if (_criticalQueue.PendingBatches.Count > 0)
            return _criticalQueue;
        var canSendNormal = !onlyCritical && _normalQueue.PendingBatches.Count > 0;
        return canSendNormal ? _normalQueue : null;
    }

    private async Task SendBatch(EventBatchQueue queue, EventBatch batch)
    {
        var request = EventServerRequests.CreateBatchRequest(batch, queue.IsCritical, _secretKey);
        _batchBeingSent = (queue, batch, request);
        var response = await Http.Send(request);
        _batchBeingSent = null;
        DeleteSentBatchOrScheduleRetry(queue, batch, response);
    }

    private void DeleteSentBatchOrScheduleRetry(EventBatchQueue queue, EventBatch batch, HttpResponse response)
    {
        var answer = EventServerRequests.ReadResponse<BatchSendResponse>(response, alsoOnError: true);
        // The status inside the answer decides, not the success of the request, because an error
        // response can contain an answer too. Without an answer, the batch counts as failed.
        var isProcessed = answer is not null && StatusCodesWithoutRetry.Contains(answer.status);
        if (isProcessed)
            ConfigLogger.Log($"Batch {batch.batch_id} processed with status {answer!.status}");
        else
            ConfigLogger.LogWarning(
                $"Failed to send {(queue.IsCritical ? "critical " : "")}batch {batch.batch_id} with error {answer?.error ?? response.Error}"
            );

        // With `MaxSendAttempts` at 5, the first five failures raise the count to 5, and the sixth
        // deletes the batch. Timeouts don't raise the count.
        if (isProcessed || batch.FailedAttemptCount >= MaxSendAttempts)
        {
            queue.DeleteBatch(batch.batch_id);
            return;
        }
        if (!response.IsTimeout)
            batch.FailedAttemptCount++;
        queue.FailedBatches.Add(batch);
    }

    /// <summary>
    /// Critical batches return unchanged and without a limit. Normal ones return only while there
    /// is room: with a limit of 20, an empty queue and 21 failed batches, the last one is deleted.
    /// Those kept get the current time and session, and with the time a new id.
    /// </summary>
    private void RequeueFailedBatches()
    {
        _criticalQueue.FailedBatches.ForEach(_criticalQueue.PendingBatches.Enqueue);
        foreach (var batch in _normalQueue.FailedBatches)
        {
            if (_normalQueue.PendingBatches.Count >= MaxBatchCount)
            {
                _normalQueue.DeleteBatch(batch.batch_id);
                continue;
            }
            _normalQueue.ChangeBatchTimestamp(
                batch,
                TimeCorrectionService.GetCorrectedOrDeviceTimeMillis(),
                $"{_sessionProperties["sessionId"]}"
            );
            _normalQueue.PendingBatches.Enqueue(batch);
        }
        _criticalQueue.FailedBatches.Clear();
        _normalQueue.FailedBatches.Clear();
    }

    /// <summary>
    /// Takes over the session from the time service. Once the server's time is known, corrects the times of the waiting batches and sends
    /// them.
    /// </summary>
    private async Task CorrectTimesAndSendBatches()
    {
        await Async.WaitUntil(TimeCorrectionService.IsInitialized);
        var session = TimeCorrectionService.GetSessionTimeData();
        _hasTimeCheat = TimeCorrectionService.HasTimeCheat();
        _isSessionOnline = session.isSessionOnline;
        _sessionProperties["isSessionOnline"] = _isSessionOnline;
        _sessionProperties["sessionId"] = session.sessionId;

        EventBatchQueue[] queues = [_criticalQueue, _normalQueue];
        CorrectTimesOfCurrentBatches(queues, session);
        // The waiting batches can't be corrected without the server's time. While the session is
        // offline, the periodic loop calls this method again.
        if (!session.isSessionOnline || TimeCorrectionService.ActiveHandler is not { } clock)
            return;
        var hasNothingToSend = queues.All(queue => queue.PendingBatches.Count == 0);
        if (hasNothingToSend)
        {
            // Starts the interval, so that the events of the current batches can gather before the
            // loop sends them.
            _lastSendTime = TimeCorrectionService.GetTimeMillis();
            return;
        }

        var previousSessions = await clock.FetchTimeAndTakePreviousSessions();
        // The current session is included, because batches filled since the start wait in the same
        // queues as those of earlier sessions.
        CorrectTimesOfPendingBatches(queues, [.. previousSessions, session]);
        await PingAndSendBatches(onlyCritical: false);
    }

    private static void CorrectTimesOfCurrentBatches(EventBatchQueue[] queues, SessionTimeData session)
    {
        foreach (var queue in queues)
        {
            // While the server doesn't answer, this method runs every second, but the batch is only rewritten the first time.
            var isFromOtherSession = queue.CurrentBatch.session_id != session.sessionId;
            // The time is converted from seconds to milliseconds, so 12.5 becomes 12,500.
            if (session.isSessionOnline || isFromOtherSession)
                queue.ChangeBatchTimestamp(queue.CurrentBatch, (long)(session.calculatedTime * 1000), session.sessionId);
        }
    }

    private static void CorrectTimesOfPendingBatches(EventBatchQueue[] queues, List<SessionTimeData> sessions)
    {
        foreach (var queue in queues)
        foreach (var batch in queue.PendingBatches)
        {
            var correctionSeconds = sessions.Find(session => session.sessionId == batch.session_id).sessionTimeCorrection;
            // A correction of up to one second is ignored, which avoids saving the batch again. A
            // correction of -90.5 seconds moves the time back by 90,500 milliseconds. The batch is
            // changed in place, so the queue itself isn't modified while it is enumerated.
            if (Math.Abs(correctionSeconds) > 1)
                queue.ChangeBatchTimestamp(batch, batch.batch_ts + (long)(correctionSeconds * 1000), batch.session_id);
        }
    }
}
