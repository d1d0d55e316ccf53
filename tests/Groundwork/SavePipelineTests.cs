using System.Diagnostics;

namespace Tests.GroundworkTests;

public sealed class SavePipelineTests : IDisposable
{
    private sealed class Ledger
    {
        public int Round;
        public List<Line> Lines = [];
        public Dictionary<string, List<int>> Groups = [];
        public (string Name, Line? Line) Pair;

        [JsonIgnore]
        public Ledger? Owner;

        [JsonProperty]
        private readonly Line _marked = new();

        public Line Favourite { get; set; } = new();

        public Line Marked() => _marked;
    }

    private sealed class Line
    {
        public int Round;
        public Coordinate Cell = Coordinate.zero;
        public string? Trigger;
    }

    private sealed class Fragile
    {
        public int Round;

        /// <summary>A record that refers back to itself cannot be copied.</summary>
        public Fragile? Self;

        [JsonIgnore]
        public bool IsBroken;

        public int Value => IsBroken ? throw new InvalidOperationException("broken") : Round;
    }

    private readonly HeadlessEngine _bench = new();

    public SavePipelineTests()
    {
        new Node().AddComponent<SaveWorker>();
    }

    private static SaveWorker Worker => SaveWorker.Instance!;

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void ASnapshotSharesNothingThatIsSaved()
    {
        var ledger = new Ledger
        {
            Lines = [new()],
            Groups = { ["a"] = [1] },
            Pair = ("p", new()),
        };
        ledger.Owner = ledger;
        var json = JsonUtils.SerializeWithRetries(ledger);

        var snapshot = SaveSnapshot.Create(ledger);
        ledger.Lines[0].Round = ledger.Pair.Line!.Round = ledger.Favourite.Round = ledger.Marked().Round = ledger.Groups["a"][0] = 9;
        ledger.Lines.Add(new());

        Assert.Equal(json, JsonUtils.SerializeWithRetries(snapshot));
    }

    [Fact]
    public void HolesOfAStoredRecordAreFilledAsInANewOneAndEmptyEntriesGo()
    {
        const string Spoilt = """
            {"Round":1000000000,"Lines":[null,{"Round":2147483647,"Cell":{"x":2000000000,"y":4},"Trigger":null},null,{"Round":-1000000000}],
            "Groups":{"a":null,"b":[7]},"Pair":{"Item1":"p","Item2":{"Round":-5}},"_marked":{"Round":999999999},"Favourite":null}
            """;
        var ledger = JsonUtils.Deserialize<Ledger>(Spoilt)!;
        var completion = new MissingValueFiller();
        completion.FillPart(ledger);
        Assert.Equal([int.MaxValue, 0], ledger.Lines.Select(line => line.Round));
        Assert.Equal(
            (0, "b", -5, 999_999_999),
            (ledger.Round, Assert.Single(ledger.Groups).Key, ledger.Pair.Line!.Round, ledger.Marked().Round)
        );
        Assert.Equal((new(0, 4), null, 0), (ledger.Lines[0].Cell, ledger.Lines[0].Trigger, ledger.Favourite.Round));
        Assert.Equal(
            ".Favourite .Groups.a .Lines[0] .Lines[1].Cell.x .Lines[2] .Lines[3].Round .Round",
            string.Join(' ', completion.Changes.Order(StringComparer.Ordinal))
        );

        // What is known by its place keeps it.
        ledger = JsonUtils.Deserialize<Ledger>(Spoilt)!;
        new MissingValueFiller(isFoundByIndex: type => type == typeof(Line)).FillPart(ledger);
        Assert.Equal([0, int.MaxValue, 0, 0], ledger.Lines.Select(line => line.Round));
    }

    [Fact]
    public void ATextThatLooksLikeADateIsKeptAsItWasWritten()
    {
        const string Json = """{"Force":{"Day":"2026-03-04T10:00:00+02:00"}}""";
        var record = JsonUtils.Deserialize<ConfigSdk.FeatureRule>(Json)!;
        Assert.Contains("\"2026-03-04T10:00:00+02:00\"", JsonUtils.SerializeWithRetries(record));
    }

    [Fact]
    public void OnlyTheFirstSaveIsKeptPlainAndLoadingPrefersTheCompressedCopy()
    {
        Save(1);
        Save(2);

        Assert.Equal("""{"Round":1,"Cell":{"x":0,"y":0},"Trigger":null}""", Store.GetString("key"));
        Assert.Equal(2, Loaded());
    }

    [Fact]
    public void ADamagedCopyFallsBackToTheLastGoodOneThenToThePlainOneThenToNothing()
    {
        Save(1);
        Save(2);
        Store.SetString("enc_key", "not base64!");
        Store.Flush();
        Assert.Equal(2, Loaded());
        Assert.Contains(_bench.LogMessages, line => line.Contains("damaged"));

        Store.SetString("enc_key", "");
        Store.Flush();
        Assert.Equal(1, Loaded());

        Store.SetString("key", "{\"Round\":");
        Assert.Null(Loaded());
    }

    [Fact]
    public void TheLastGoodCopyIsNotLostWithTheNextFlush()
    {
        Save(1);
        Save(2);
        Store.SetString("enc_key", "not base64!");
        Store.Flush();
        Assert.Equal(2, Loaded());
        Store.SetInt("other", 1);
        Store.Flush();
        Assert.Equal(2, Loaded());
    }

    [Fact]
    public void SavesGoOnAfterTheClockIsSetBack()
    {
        Save(1);
        _bench.ShiftClock(-3600);
        Save(2);

        _bench.RestartProcess();
        Assert.Equal(2, Loaded());
    }

    /// <summary>Nothing is confirmed on the word of a record that is not there.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARecordThatCannotBeSavedKeepsItsLastTextAndHoldsUpNoOther(bool isCopied)
    {
        var record = new Fragile();
        for (record.Round = 1; record.Round < 3; record.Round++)
            Assert.True(IsSaved("key", record));
        (record.IsBroken, record.Self) = (isCopied, isCopied ? null : record);
        Worker.QueueSave("other", new Line { Round = 7 });
        Assert.False(IsSaved("key", record));
        // What fails in the background must not look saved later.
        Worker.QueueSave("key", record);
        _bench.RunFor(3.2f);
        Assert.False(IsSaved("key", record));
        Assert.Equal((2, 7), OnDisk());

        (record.IsBroken, record.Self) = (false, null);
        Assert.True(IsSaved("key", record));
        Assert.Equal((3, 7), OnDisk());

        static (int, int) OnDisk()
        {
            var store = JsonUtils.Deserialize<Dictionary<string, string>>(DataFiles.ReadText(Store.FileName))!;
            return (Read("key"), Read("other"));

            int Read(string key) => JsonUtils.Deserialize<Line>(JsonUtils.Decompress(store["enc_" + key]))!.Round;
        }

        static bool IsSaved(string key, object record)
        {
            Worker.QueueSave(key, record);
            return Worker.SaveAllNow();
        }
    }

    [Fact]
    public void ARecordFromTheServerReplacesBothCopiesAndOutlastsSavesUnderWay()
    {
        Save(1);
        Worker.QueueSave("key", new Line { Round = 2 });
        JsonUtils.ReplaceSaveAndFlush("key", """{"Round":7}""", lockSave: true);
        Save(3);
        Worker.SaveAllNow();

        _bench.RestartProcess();
        Assert.Equal(7, Loaded());
    }

    [Fact]
    public void WhatIsToBeWrittenAtOnceOutlastsACrash()
    {
        foreach (var isWritten in new[] { false, true })
        {
            Action[] steps = isWritten
                ?
                [
                    () => DataSaveWrapper.SaveInt("number", 5),
                    () => DataSaveWrapper.SaveFloat("share", 0.5f),
                    () => DataSaveWrapper.SaveString("word", "yes"),
                ]
                : [() => Store.SetInt("number", 5), () => Store.SetFloat("share", 0.5f), () => Store.SetString("word", "yes")];
            foreach (var save in steps)
            {
                save();
                _bench.RestartProcess();
            }
            Assert.Equal(
                isWritten ? (5, 0.5f, "yes") : (0, 0, ""),
                (Store.GetInt("number"), Store.GetFloat("share"), Store.GetString("word"))
            );
        }
    }

    [Fact]
    public void AFailedFlushIsTriedAgain()
    {
        Save(1);
        var obstacle = Directory.CreateDirectory(DataFiles.GetPath(Store.FileName + ".new"));
        Save(2);
        obstacle.Delete();
        _bench.RunFor(3.2f);

        _bench.RestartProcess();
        Assert.Equal(2, Loaded());
    }

    /// <summary>A crash at any moment of it costs no more than these three seconds.</summary>
    [Fact]
    public void AStreamOfSavesCostsAFlushEveryThreeSeconds()
    {
        Save(0);
        var before = Store.FlushCount;
        for (var round = 1; round <= 600; round++)
        {
            Worker.QueueSave("key", new Line { Round = round });
            _bench.RunFrames(3);
            var store = JsonUtils.Deserialize<Dictionary<string, string>>(DataFiles.ReadText(Store.FileName))!;
            Assert.InRange(JsonUtils.Deserialize<Line>(JsonUtils.Decompress(store["enc_key"]))!.Round, round - 63, round);
        }
        Assert.InRange(Store.FlushCount - before, 9, 11);
    }

    [Fact]
    public void WhatCanWaitIsWrittenWithTheNextFlushOrAfterAMinute()
    {
        Save(0);
        foreach (var (round, seconds) in new[] { (1, 55), (2, 10) })
        {
            Worker.QueueSave("key", new Line { Round = round }, canWait: true);
            var before = Store.FlushCount;
            _bench.RunFor(seconds);
            Assert.Equal(round - 1, Store.FlushCount - before);
        }
        Worker.QueueSave("key", new Line { Round = 3 }, canWait: true);
        Worker.QueueSave("other", new Line());
        _bench.RunFor(3.2f);
        _bench.RestartProcess();
        Assert.Equal(3, Loaded());
    }

    [Fact]
    public void ALargeRecordThatKeepsChangingIsStoredWholeAtAFractionOfTheCostOfWritingIt()
    {
        var ledger = new Ledger { Lines = [.. Enumerable.Range(0, 35_000).Select(_ => new Line { Trigger = "spawner_10_4" })] };
        BackgroundJobs.RunsInline = false;

        var (quickestCopy, quickestWriting) = (TimeSpan.MaxValue, TimeSpan.MaxValue);
        for (var round = 1; round <= 30; round++)
        {
            ledger.Round = round;
            ledger.Lines.ForEach(line => line.Round = round);
            Worker.QueueSave("key", ledger);
            quickestCopy = Quicker(quickestCopy, () => _bench.RunFrames(1, secondsEach: 0.7f));
            if (round % 6 != 0)
                continue;
            quickestWriting = Quicker(quickestWriting, () => JsonUtils.SerializeWithRetries(ledger));
            // Also one that is written while the next changes are made.
            var stored = JsonUtils.Load<Ledger>("key")!;
            Assert.True(stored.Lines.TrueForAll(line => line.Round == stored.Round));
        }
        Assert.True(Worker.SaveAllNow());

        Assert.Equal(30, JsonUtils.Load<Ledger>("key")!.Round);
        Assert.InRange(JsonUtils.Decompress(Store.GetString("enc_key")).Length, 2_000_000, 3_000_000);
        Assert.InRange(quickestCopy / quickestWriting, 0, 0.2);

        static TimeSpan Quicker(TimeSpan quickest, Action work)
        {
            var watch = Stopwatch.StartNew();
            work();
            return watch.Elapsed < quickest ? watch.Elapsed : quickest;
        }
    }

    private static int? Loaded() => JsonUtils.Load<Line>("key")?.Round;

    private void Save(int round)
    {
        Worker.QueueSave("key", new Line { Round = round });
        _bench.RunFor(3.2f);
    }
}
