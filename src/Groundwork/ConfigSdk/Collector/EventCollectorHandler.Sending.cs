namespace ConfigSdk;

// Sending batches one at a time, in one round at a time.
public partial class EventCollectorHandler
{
    // A refusal counts as processed too: sending the same batch again would not change it.
    private static readonly int[] AcceptedResponses = [202, 400, 409, 401];

    private (BatchLane Lane, EventBatch Batch, HttpRequest Request)? _sent;
    private bool _sendingBatches;
    private long _lastSendTime;

    public void CheckConnectionAndSendEvents(bool onlyCrit) => Run(() => PingAndSend(onlyCrit));

    public void OnPause()
    {
        if (_isSessionOnline && Device.IsOnline)
            Run(() => SendBatches(onlyCrit: false));
    }

    /// <summary>Follows a pause, and no frame brings the answer to the last batch: unheard, the next start would send that again.</summary>
    public void OnQuit()
    {
        if (_sent is var (lane, batch, request) && Http.FindAnswer(request) is { } answer)
            Settle(lane, batch, answer);
    }

    private void Run(Func<Task> round)
    {
        if (!_sendingBatches)
            Guarded().Forget();

        async Task Guarded()
        {
            _sendingBatches = true;
            try
            {
                await round();
            }
            finally
            {
                _sendingBatches = false;
            }
        }
    }

    private async Task RunTimer()
    {
        while (_isEnabled)
        {
            await Async.Delay(1);
            if (!Device.IsOnline || TimeCorrectionService.GetTimeMillis() - _lastSendTime < MaxSendInterval)
                continue;
            Run(_isSessionOnline ? () => PingAndSend(onlyCrit: false) : FixAndSendPendingBatches);
        }
    }

    private async Task PingAndSend(bool onlyCrit)
    {
        if (!_normal.HasEvents && !_critical.HasEvents)
            return;
        var answer = await EventServer.Get("/ping");
        if (answer.IsSuccess)
            await SendBatches(onlyCrit);
        else
        {
            // A server in trouble is not asked again every second.
            _lastSendTime = TimeCorrectionService.GetTimeMillis();
            ConfigLogger.LogWarning($"Cannot connect to server: {answer.Error}");
        }
    }

    private async Task SendBatches(bool onlyCrit)
    {
        CloseCurrent(_critical);
        if (!onlyCrit)
            CloseCurrent(_normal);
        while (
            (
                _critical.Pending.Count > 0 ? _critical
                : onlyCrit ? null
                : _normal
            )
                is { Pending.Count: > 0 } lane
        )
        {
            await Send(lane, lane.Pending.Dequeue());
            if (!onlyCrit)
                _lastSendTime = TimeCorrectionService.GetTimeMillis();
        }
        AddAttemptedBatchesToPending();
    }

    private async Task Send(BatchLane lane, EventBatch batch)
    {
        var request = EventServer.Pack(batch, lane.IsCritical, _secretKey);
        _sent = (lane, batch, request);
        var answer = await Http.Send(request);
        _sent = null;
        Settle(lane, batch, answer);
    }

    private void Settle(BatchLane lane, EventBatch batch, HttpResponse answer)
    {
        var verdict = EventServer.Read<BatchSendResponse>(answer, alsoOnError: true);
        var processed = verdict is not null && AcceptedResponses.Contains(verdict.status);
        if (processed)
            ConfigLogger.Log($"Batch {batch.batch_id} processed with status {verdict!.status}");
        else
            ConfigLogger.LogWarning(
                $"Failed to send {(lane.IsCritical ? "critical " : "")}batch {batch.batch_id} with error {verdict?.error ?? answer.Error}"
            );

        if (processed || batch.AttemptNumber >= MaxAttemptNumber)
        {
            lane.Delete(batch.batch_id);
            return;
        }
        if (!answer.IsTimeout)
            batch.AttemptNumber++;
        lane.Attempted.Add(batch);
    }

    private void AddAttemptedBatchesToPending()
    {
        _critical.Attempted.ForEach(_critical.Pending.Enqueue);
        foreach (var batch in _normal.Attempted)
        {
            if (_normal.Pending.Count >= MaxBatchCount)
            {
                _normal.Delete(batch.batch_id);
                continue;
            }
            _normal.Restamp(batch, TimeCorrectionService.GetBestTimeMillis(), $"{_sessionProperties["sessionId"]}");
            _normal.Pending.Enqueue(batch);
        }
        _critical.Attempted.Clear();
        _normal.Attempted.Clear();
    }

    /// <summary>Takes over the session from the time service and, once online, corrects the times of what is waiting.</summary>
    private async Task FixAndSendPendingBatches()
    {
        await Async.Until(TimeCorrectionService.IsInitialized);
        var session = TimeCorrectionService.GetSessionTimeData();
        _timeCheat = TimeCorrectionService.GetTimeCheat();
        _sessionProperties["isSessionOnline"] = _isSessionOnline = session.isSessionOnline;
        _sessionProperties["sessionId"] = session.sessionId;
        BatchLane[] lanes = [_critical, _normal];
        // Until the server answers this runs every second, and the batches are written anew only once.
        foreach (var lane in lanes.Where(lane => session.isSessionOnline || lane.Current.session_id != session.sessionId))
            lane.Restamp(lane.Current, (long)(session.calculatedTime * 1000), session.sessionId);
        if (!session.isSessionOnline || TimeCorrectionService.Active is not { } clock)
            return;
        if (lanes.All(lane => lane.Pending.Count == 0))
        {
            _lastSendTime = TimeCorrectionService.GetTimeMillis();
            return;
        }

        List<SessionTimeData> sessions = [.. await clock.FetchGetCorrectPreviousSessions(), session];
        foreach (var lane in lanes)
        foreach (var batch in lane.Pending)
        {
            var correction = sessions.Find(s => s.sessionId == batch.session_id).sessionTimeCorrection;
            if (Math.Abs(correction) > 1)
                lane.Restamp(batch, batch.batch_ts + (long)(correction * 1000), batch.session_id);
        }
        await PingAndSend(onlyCrit: false);
    }
}
