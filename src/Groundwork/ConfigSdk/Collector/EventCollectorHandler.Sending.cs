namespace ConfigSdk;

// Sending batches one at a time, in one round at a time.
public partial class EventCollectorHandler
{
    // A refusal counts as processed too: sending the same batch again would not change it.
    private static readonly int[] FinalStatusCodes = [202, 400, 409, 401];

    private (EventBatchQueue Lane, EventBatch Batch, HttpRequest Request)? _batchBeingSent;
    private bool _isSending;
    private long _lastSendTime;

    public void CheckConnectionAndSendEvents(bool onlyCritical) => StartSendingIfIdle(() => PingAndSendBatches(onlyCritical));

    public void OnPause()
    {
        if (_isSessionOnline && Device.IsOnline)
            StartSendingIfIdle(() => SendBatches(onlyCritical: false));
    }

    /// <summary>Follows a pause, and no frame brings the answer to the last batch: unheard, the next start would send that again.</summary>
    public void OnQuit()
    {
        if (_batchBeingSent is var (lane, batch, request) && Http.FindResponse(request) is { } answer)
            ProcessResponse(lane, batch, answer);
    }

    private void StartSendingIfIdle(Func<Task> send)
    {
        if (!_isSending)
            Guarded().FireAndForget();

        async Task Guarded()
        {
            _isSending = true;
            try
            {
                await send();
            }
            finally
            {
                _isSending = false;
            }
        }
    }

    private async Task SendPeriodically()
    {
        while (_isEnabled)
        {
            await Async.Delay(1);
            if (!Device.IsOnline || TimeCorrectionService.GetTimeMillis() - _lastSendTime < SendIntervalMs)
                continue;
            StartSendingIfIdle(_isSessionOnline ? () => PingAndSendBatches(onlyCritical: false) : CorrectTimesAndSendBatches);
        }
    }

    private async Task PingAndSendBatches(bool onlyCritical)
    {
        if (!_normalQueue.HasEvents && !_criticalQueue.HasEvents)
            return;
        var answer = await EventServerRequests.SendGet("/ping");
        if (answer.IsSuccess)
            await SendBatches(onlyCritical);
        else
        {
            // A server in trouble is not asked again every second.
            _lastSendTime = TimeCorrectionService.GetTimeMillis();
            ConfigLogger.LogWarning($"Cannot connect to server: {answer.Error}");
        }
    }

    private async Task SendBatches(bool onlyCritical)
    {
        EnqueueCurrentBatch(_criticalQueue);
        if (!onlyCritical)
            EnqueueCurrentBatch(_normalQueue);
        while (
            (
                _criticalQueue.PendingBatches.Count > 0 ? _criticalQueue
                : onlyCritical ? null
                : _normalQueue
            )
                is { PendingBatches.Count: > 0 } lane
        )
        {
            await SendBatch(lane, lane.PendingBatches.Dequeue());
            if (!onlyCritical)
                _lastSendTime = TimeCorrectionService.GetTimeMillis();
        }
        RequeueFailedBatches();
    }

    private async Task SendBatch(EventBatchQueue queue, EventBatch batch)
    {
        var request = EventServerRequests.CreateBatchRequest(batch, queue.IsCritical, _secretKey);
        _batchBeingSent = (queue, batch, request);
        var answer = await Http.Send(request);
        _batchBeingSent = null;
        ProcessResponse(queue, batch, answer);
    }

    private void ProcessResponse(EventBatchQueue queue, EventBatch batch, HttpResponse response)
    {
        var verdict = EventServerRequests.ReadResponse<BatchSendResponse>(response, alsoOnError: true);
        var processed = verdict is not null && FinalStatusCodes.Contains(verdict.status);
        if (processed)
            ConfigLogger.Log($"Batch {batch.batch_id} processed with status {verdict!.status}");
        else
            ConfigLogger.LogWarning(
                $"Failed to send {(queue.IsCritical ? "critical " : "")}batch {batch.batch_id} with error {verdict?.error ?? response.Error}"
            );

        if (processed || batch.FailedAttemptCount >= MaxAttempts)
        {
            queue.DeleteBatch(batch.batch_id);
            return;
        }
        if (!response.IsTimeout)
            batch.FailedAttemptCount++;
        queue.FailedBatches.Add(batch);
    }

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
            _normalQueue.ChangeTimestamp(batch, TimeCorrectionService.GetBestTimeMillis(), $"{_sessionProperties["sessionId"]}");
            _normalQueue.PendingBatches.Enqueue(batch);
        }
        _criticalQueue.FailedBatches.Clear();
        _normalQueue.FailedBatches.Clear();
    }

    /// <summary>Takes over the session from the time service and, once online, corrects the times of what is waiting.</summary>
    private async Task CorrectTimesAndSendBatches()
    {
        await Async.WaitUntil(TimeCorrectionService.IsInitialized);
        var session = TimeCorrectionService.GetSessionTimeData();
        _hasTimeCheat = TimeCorrectionService.HasTimeCheat();
        _sessionProperties["isSessionOnline"] = _isSessionOnline = session.isSessionOnline;
        _sessionProperties["sessionId"] = session.sessionId;
        EventBatchQueue[] lanes = [_criticalQueue, _normalQueue];
        // Until the server answers this runs every second, and the batches are written anew only once.
        foreach (var lane in lanes.Where(lane => session.isSessionOnline || lane.CurrentBatch.session_id != session.sessionId))
            lane.ChangeTimestamp(lane.CurrentBatch, (long)(session.calculatedTime * 1000), session.sessionId);
        if (!session.isSessionOnline || TimeCorrectionService.ActiveHandler is not { } clock)
            return;
        if (lanes.All(lane => lane.PendingBatches.Count == 0))
        {
            _lastSendTime = TimeCorrectionService.GetTimeMillis();
            return;
        }

        List<SessionTimeData> sessions = [.. await clock.FetchTimeAndTakePreviousSessions(), session];
        foreach (var lane in lanes)
        foreach (var batch in lane.PendingBatches)
        {
            var correction = sessions.Find(s => s.sessionId == batch.session_id).sessionTimeCorrection;
            if (Math.Abs(correction) > 1)
                lane.ChangeTimestamp(batch, batch.batch_ts + (long)(correction * 1000), batch.session_id);
        }
        await PingAndSendBatches(onlyCritical: false);
    }
}
