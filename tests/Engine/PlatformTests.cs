/*
 * Puts the services beneath the game (store, data files, HTTP, settings, sound, pictures and the
 * folder lock) through loss, damage and refusal. The storage tests mostly change a value, call
 * Bench.RestartProcess and read again, so that what has reached the disk is told apart from what
 * was only in memory. Faults come through static hooks such as DataFiles.IsHeldByOtherProgram,
 * Http.AddLocalServer and Device.IsOnline, which have to be set before the call under test.
 * Requests are driven to their end by Bench.RunUntilCompleted.
 */
namespace Tests.EngineTests;

public sealed class PlatformTests : EngineTest
{
    [Fact]
    public void Only_what_was_flushed_or_closed_in_order_survives()
    {
        Store.SetInt("flushed", 1);
        Store.Flush();
        // Set after the flush and followed by a restart without a close, so nothing brings it to
        // the disk.
        Store.SetInt("lost", 1);
        Bench.RestartProcess();
        Store.SetFloat("closed", 0.1f);
        // No flush comes before this, so closing must itself write the 0.1.
        App.Close();
        Bench.RestartProcess();
        Assert.Equal((1, false, 0.1f), (Store.GetInt("flushed"), Store.HasKey("lost"), Store.GetFloat("closed")));
    }

    /// <summary>What a flush has brought to the disk never gives way to something older.</summary>
    [Fact]
    public void ALateTextThatCannotBeMadeLeavesTheLastOne()
    {
        // A null result means that the text could not be made, which is different from an empty
        // text.
        var none = new Lazy<string?>(() => null);
        Store.SetString("key", "first");
        // The first flush asks for this text, and while it is being made, the key is given the
        // null text. So "second" reaches the disk although the store already holds a newer entry.
        Store.SetString(
            "key",
            new Lazy<string?>(() =>
            {
                // Saved again while this one is on its way to the disk.
                Store.SetString("key", none);
                return "second";
            })
        );
        // This key has no earlier text to keep, so it has to be missing after the restart.
        Store.SetString("new", none);
        Store.Flush();
        // The second flush now meets the null text under "key". It must keep "second" from the
        // first flush, and neither drop the key nor go back to "first".
        Store.SetInt("other", 1);
        Store.Flush();
        Bench.RestartProcess();
        Assert.Equal(("second", false), (Store.GetString("key"), Store.HasKey("new")));
    }

    /// <summary>Nothing, too, is an answer: only what was never stored has the usual value.</summary>
    [Fact]
    public void WhatIsStoredComesBackAsItWasAlsoAfterAStart()
    {
        // The values 0 and "" are stored on purpose: a store that took them for "missing" would
        // return the 7 or "usual" asked for below.
        Store.SetInt("none", 0);
        Store.SetInt("debt", -5);
        Store.SetFloat("still", 0);
        Store.SetString("silence", "");
        Store.SetString("name", "Zoë \"Zo\"\n日本");
        Store.SetString("late", new Lazy<string?>(() => "made"));
        Store.SetInt("gone", 1);
        Store.Delete("gone");
        // The first pass reads before any flush. The flush and restart at its end make the second
        // pass read the same values from the disk.
        foreach (var _ in new[] { "before", "after" })
        {
            Assert.Equal((0, -5, 7), (Store.GetInt("none", 7), Store.GetInt("debt", 7), Store.GetInt("gone", 7)));
            Assert.Equal((0f, 7f), (Store.GetFloat("still", 7), Store.GetFloat("gone", 7)));
            Assert.Equal(
                ["", "Zoë \"Zo\"\n日本", "made", "usual"],
                new[] { "silence", "name", "late", "gone" }.Select(key => Store.GetString(key, "usual"))
            );
            Assert.Equal((true, false), (Store.HasKey("silence"), Store.HasKey("gone")));
            Store.Flush();
            Bench.RestartProcess();
        }
        Store.DeleteAll();
        Assert.False(Store.HasKey("name"));
        // The deletion has to reach the disk as well, or the restart would bring the old values
        // back.
        Store.Flush();
        Bench.RestartProcess();
        Assert.False(Store.HasKey("name"));
    }

    /// <summary>
    /// Covers a text that is cut off, an empty file and, for null, no file at all.
    /// </summary>
    [Theory]
    [InlineData("{ \"level\": \"cut sho")]
    [InlineData("")]
    [InlineData(null)]
    public void A_damaged_or_missing_store_falls_back_on_the_last_good_one_and_never_replaces_it(string? damage)
    {
        // Two flushes leave 2 in the current file and 1 in the older copy. The damage below
        // destroys the 2, so 1 is the last good value.
        foreach (var level in (int[])[1, 2])
        {
            Store.SetInt("level", level);
            Store.Flush();
        }
        // The second round shows that the good copy survives a save after damage: 3 is flushed and
        // then damaged too, and the restart must again find 1.
        foreach (var unsaved in (int[])[3, 4])
        {
            if (damage is null)
                DataFiles.Delete(Store.FileName);
            else
                DataFiles.WriteText(Store.FileName, damage);
            Bench.RestartProcess();
            Assert.Equal(1, Store.GetInt("level"));
            // Whoever helps her can still look at it.
            var kept = DataFiles
                .ListFileNames(DataFiles.DamagedFolder)
                .Select(name => DataFiles.ReadText($"{DataFiles.DamagedFolder}/{name}"));
            // Only a damaged text with content is kept for inspection. For an empty or missing
            // file, nothing like it may be in the folder.
            Assert.Equal(damage is { Length: > 0 }, kept.Contains(damage));
            Store.SetInt("level", unsaved);
            Store.Flush();
            // The flush has just replaced the damaged file. Had it made that file the older copy,
            // the 1 would be gone here.
            Assert.Equal("1", Store.GetOlderValues("level").First());
        }
    }

    [Fact]
    public void NothingIsWrittenOverADamagedStoreBeforeItsCopyIsSafe()
    {
        Store.SetInt("level", 1);
        Store.Flush();
        // Holds every name in the folder for damaged files, so no copy can be put there until the
        // hook is removed.
        DataFiles.IsHeldByOtherProgram = name => name.StartsWith(DataFiles.DamagedFolder, StringComparison.Ordinal);
        Store.BackUpFiles();
        Store.SetInt("level", 2);
        // The flush has to fail as a whole: writing level 2 without the copy would destroy the
        // only file with level 1.
        Assert.Throws<IOException>(Store.Flush);
        Assert.True(Store.HasFlushFailed);
        Assert.Empty(DataFiles.ListFileNames(DataFiles.DamagedFolder));
        DataFiles.IsHeldByOtherProgram = null;
        // With the hold gone, the same call succeeds and clears the failure mark. The copy it
        // makes contains the old "1", not the new 2.
        Store.Flush();
        Assert.False(Store.HasFlushFailed);
        Assert.Contains(
            "\"1\"",
            DataFiles.ReadText($"{DataFiles.DamagedFolder}/{DataFiles.ListFileNames(DataFiles.DamagedFolder).First()}")
        );
    }

    /// <summary>The player would be warned of it, and on a slow disk a flush lasts for many frames.</summary>
    [Fact]
    public void AFlushThatIsStillWritingHasNotFailed()
    {
        var seen = new List<bool>();
        // The hook is asked about files during the flush, which makes it a way to look at
        // HasFlushFailed halfway through. It returns false, so nothing is held up.
        DataFiles.IsHeldByOtherProgram = _ =>
        {
            seen.Add(Store.HasFlushFailed);
            return false;
        };
        Store.SetInt("level", 1);
        Store.Flush();
        // Comparing with a list of one false also fails if the hook was never called, since the
        // list would then be empty.
        Assert.Equal([false], seen.Distinct());
    }

    [Fact]
    public void No_name_leads_out_of_its_folder_and_no_address_starts_a_program()
    {
        Assert.Throws<ArgumentException>(() => DataFiles.WriteText("../outside", ""));
        // The second and third names lead to the same coin as the first, but through the parent
        // folder and through a full path. Both are refused for their form, not because the picture
        // is missing.
        Assert.Equal(
            [true, false, false],
            new[] { "ui/coin", "../art/ui/coin", Path.Combine(Assets.ArtFolder, "ui/coin") }.Select(Sprite.Exists)
        );
        var opened = new List<string>();
        // Records addresses instead of opening them. Only the mail address may arrive; the file
        // address has to be dropped without an exception.
        Device.UrlOpener = opened.Add;
        Device.OpenUrl("file:///bin/sh");
        Device.OpenUrl("mailto:help@example.com");
        Assert.Equal(["mailto:help@example.com"], opened);
    }

    [Fact]
    public void A_request_is_always_answered()
    {
        Http.AddLocalServer("https://up.example/", request => new HttpResponse(200, request.Body!));
        // A null from a local server means that it never answers, so only the limit of 2 seconds
        // can end this request.
        Http.AddLocalServer("https://hangs.example/", _ => null);
        Assert.Equal("echo", Bench.RunUntilCompleted(Http.Send(new HttpRequest("https://up.example/a", "POST", "echo"))).Text);
        Assert.Equal(
            "Request timeout",
            Bench.RunUntilCompleted(Http.Send(new HttpRequest("https://hangs.example/") { TimeoutSeconds = 2 })).Error
        );
        // Even an address that cannot be parsed gives a failed answer, so callers need not catch
        // an exception.
        Assert.False(Bench.RunUntilCompleted(Http.Send(new HttpRequest("no address at all"))).IsSuccess);
    }

    /// <summary>Over a real line. A login is for one host, so it must not follow where that points to another.</summary>
    [Theory]
    [InlineData("here", true, 200, "PUT ticket text/plain Café ケーキ")]
    [InlineData("moved", true, 200, "GET ticket  ")]
    [InlineData("moved", false, 302, "")]
    public void ARequestArrivesAsItWasSent(string path, bool followsRedirects, int status, string text)
    {
        var address = $"http://127.0.0.1:{PacksTests.PackHost.FreePort()}/";
        using var server = new System.Net.HttpListener();
        server.Prefixes.Add(address);
        server.Start();
        // Listens for one request; Answer asks for the next one itself, which the redirect from
        // "moved" to "here" needs.
        server.BeginGetContext(Answer, null);
        var answer = Bench.RunUntilCompleted(
            Http.Send(
                new HttpRequest(address + path, path == "here" ? "PUT" : "GET", path == "here" ? "Café ケーキ" : null)
                {
                    ContentType = "text/plain",
                    Headers = { ["X-Login"] = "ticket" },
                    FollowsRedirects = followsRedirects,
                    TimeoutSeconds = 60,
                }
            )
        );
        // Only 200 counts as success. With redirects followed, the second request still carries
        // the login because it goes to the same host; without, the 302 itself is the answer, with
        // no text and with an error.
        Assert.Equal((status, text, status == 200), (answer.Status, answer.Text, answer.IsSuccess));
        Assert.Equal(("told", status == 200), (answer.Headers["X-Answer"], answer.Error is null));

        void Answer(IAsyncResult asked)
        {
            // The callback also runs when the listener is disposed at the end of the test, and
            // EndGetContext would then throw.
            if (!server.IsListening)
                return;
            var context = server.EndGetContext(asked);
            server.BeginGetContext(Answer, null);
            var (request, reply) = (context.Request, context.Response);
            reply.Headers["X-Answer"] = "told";
            if (request.Url!.AbsolutePath == "/moved")
                reply.Redirect(address + "here");
            else
            {
                var body = new StreamReader(request.InputStream).ReadToEnd();
                // Cuts off a character set, so "text/plain; charset=utf-8" becomes "text/plain". A
                // request without a body has no type, which leaves the two spaces at the end of
                // "GET ticket  ".
                var type = request.ContentType?.Split(';')[0];
                // Some servers begin with a mark of the encoding, which is no part of the answer.
                reply.OutputStream.Write(
                    System.Text.Encoding.UTF8.GetBytes($"\uFEFF{request.HttpMethod} {request.Headers["X-Login"]} {type} {body}")
                );
            }
            reply.Close();
        }
    }

    /// <summary>Drawing and saving need them, too.</summary>
    [Fact]
    public void RequestsThatAServerLeavesWaitingHoldNoThreads()
    {
        // The listener never accepts, so connections wait in its queue of 200 and no request gets
        // an answer.
        using var server = new System.Net.Sockets.TcpListener(System.Net.IPAddress.Loopback, 0);
        server.Start(200);
        // Jobs must run on real threads here, or a blocked one could not show.
        BackgroundJobs.RunsInline = false;
        for (var i = 0; i < 200; i++)
            Http.Send(new HttpRequest($"http://{server.LocalEndpoint}/")).FireAndForget();
        using var isFree = new ManualResetEventSlim();
        // Needs a free thread of the pool. If each of the 200 requests held one, this would not
        // get its turn within the 8 seconds.
        Task.Run(isFree.Set);
        Assert.True(isFree.Wait(TimeSpan.FromSeconds(8)));
    }

    /// <summary>
    /// The order of precedence is override, environment variable, shipped value. Null leaves a
    /// source out.
    /// </summary>
    [Theory]
    [InlineData("line", "environment", "line")]
    [InlineData(null, "environment", "environment")]
    [InlineData(null, null, "shipped")]
    public void ASettingCanBeOverruled(string? line, string? environment, string expected)
    {
        const string Name = "SupportEmail",
            Variable = "RIBBONROOM_" + Name;
        // Read before anything is overruled, as "shipped" in the cases only stands for this value.
        var shipped = Settings.Get(Name);
        try
        {
            Environment.SetEnvironmentVariable(Variable, environment);
            if (line is not null)
                Settings.Overrides[Name] = line;
            Assert.Equal(expected == "shipped" ? shipped : expected, Settings.Get(Name, "otherwise"));
            Assert.Equal("otherwise", Settings.Get("NoSuchSetting", "otherwise"));
        }
        finally
        {
            // The variable belongs to the whole process and would otherwise reach other tests;
            // null removes it.
            Environment.SetEnvironmentVariable(Variable, null);
        }
    }

    [Fact]
    public void WhatFindsNoRoomLeavesTheOldFileAndNothingHalfWritten()
    {
        // Only there is a device that is always full.
        if (!OperatingSystem.IsLinux())
            return;
        DataFiles.WriteText("post/letter", "old");
        // New content is first written under the name with ".new". The link leads that write to
        // the full device, so it fails before the old file is touched.
        File.CreateSymbolicLink(DataFiles.GetPath("post/letter.new"), "/dev/full");
        // What a crash has left half written is no file of hers.
        Assert.Equal(["letter"], DataFiles.ListFileNames("post"));
        Assert.ThrowsAny<IOException>(() => DataFiles.WriteBytes("post/letter", [1, 2, 3], backupName: "post/older"));
        Assert.Equal("old", DataFiles.ReadText("post/letter"));
        // The failed write has to clear away its ".new" file and must not have made the backup
        // yet.
        Assert.False(DataFiles.Exists("post/letter.new") || DataFiles.Exists("post/older"));
    }

    /// <summary>She closes the game and opens it at once, while it still saves, or waits for a server that is slow.</summary>
    [Theory]
    [InlineData(8, false)]
    [InlineData(40, true)]
    public void AGameThatIsJustEndingIsWaitedFor(int triesUntilItEnds, bool isTold)
    {
        // This first lock plays the game that is still ending. The hook for the pause is kept so
        // that it can be put back.
        var (wait, ending) = (UserFolders.WaitBeforeRetry, UserFolders.TryLock(DataFiles.Folder)!);
        var pauses = 0;
        try
        {
            // Counts pauses instead of sleeping and releases the lock at the given one: with 8,
            // the try after the eighth pause succeeds.
            UserFolders.WaitBeforeRetry = () =>
            {
                if (++pauses == triesUntilItEnds)
                    ending.Dispose();
            };
            // A game that has announced its end is waited for longer: 40 pauses must be endured
            // then, but only 8 without the mark.
            if (isTold)
                UserFolders.MarkAsClosing();
            using var next = UserFolders.TryLock(DataFiles.Folder);
            Assert.NotNull(next);
            // The count is already past its target, so no pause frees the lock now, and the tries
            // have to end with null.
            Assert.Null(UserFolders.TryLock(DataFiles.Folder));
            // Its own hold is no file that it would have to read.
            Bench.RestartProcess();
        }
        finally
        {
            UserFolders.WaitBeforeRetry = wait;
        }
    }

    /// <summary>Her account, her place on the list and every report hang on it.</summary>
    [Fact]
    public void SheStaysWhoSheIsAlsoWhereThatCannotBeWrittenYet()
    {
        // While the file is held, the new id exists only in memory, and a second read must not
        // make another one.
        DataFiles.IsHeldByOtherProgram = name => name == "device-id";
        var id = Device.Id;
        Assert.Equal(id, Device.Id);
        DataFiles.IsHeldByOtherProgram = null;
        // This read comes after the hold and before the restart, so the id can still get to the
        // disk; the last check proves that it did.
        Assert.Equal(id, Device.Id);
        Bench.RestartProcess();
        Assert.Equal(id, Device.Id);
    }

    /// <summary>By this clock it is known how long she was away, whatever she does to the other.</summary>
    [Fact]
    public void TheSystemsOwnClockCountsInSeconds()
    {
        if (!OperatingSystem.IsLinux())
            return;
        // The tuple is evaluated from left to right, so the clock is read between the two uptimes.
        // The margin of 0.02 covers their rounding to hundredths of a second.
        var (before, now, after) = (Uptime(), SystemClock.SecondsSinceBoot, Uptime());
        Assert.InRange(now, before - 0.02, after + 0.02);

        static double Uptime() => double.Parse(File.ReadAllText("/proc/uptime").Split(' ')[0]);
    }

    [Fact]
    public void OnlyHerOwnAccountMayReadASecret()
    {
        DataFiles.WriteSecret("login", "open sesame");
        Assert.Equal("open sesame", DataFiles.ReadSecret("login"));
        // Windows has no such file modes, and asking for them there throws. Elsewhere the mode
        // must be exactly reading and writing for the owner.
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(DataFiles.GetPath("login")));
    }

    /// <summary>
    /// Offline, a local server answers only if it is registered with worksOffline. Port 1 has no
    /// such server, so the request really goes to this machine, and the error names the address it
    /// tried.
    /// </summary>
    [Theory]
    [InlineData("https://far.example/", "No connection")]
    [InlineData("https://here.example/", null)]
    [InlineData("http://127.0.0.1:1/", "(127.0.0.1:1)")]
    [InlineData("http://127.0.0.1:2/", "No connection")]
    public void Without_a_network_only_this_machine_answers(string address, string? error)
    {
        Http.AddLocalServer("https://far.example/", _ => new(200));
        Http.AddLocalServer("https://here.example/", _ => new(200), worksOffline: true);
        // It plays a server that lies elsewhere.
        Http.AddLocalServer("http://127.0.0.1:2/", _ => new(200));
        Device.IsOnline = false;
        var answer = Bench.RunUntilCompleted(Http.Send(new HttpRequest(address)));
        Assert.Equal(error == null, answer.IsSuccess);
        // For a success, both sides are empty texts and this check passes by itself.
        Assert.Contains(error ?? "", answer.Error ?? "");
    }

    /// <summary>
    /// Four sounds of 0.9 add up to 3.6. The mix must stay within 1, yet be no quieter than one
    /// sound alone.
    /// </summary>
    [Theory]
    [InlineData(0.9f, 0.9f, 1)]
    [InlineData(-0.9f, -1, -0.9f)]
    public void Many_loud_sounds_do_not_clip_and_end_by_themselves(float sample, float least, float most)
    {
        var clip = new AudioClip("loud", [.. Enumerable.Repeat(sample, 100)]);
        for (var i = 0; i < 4; i++)
            Audio.Play(clip);
        // The output is twice as long as the clip: sample 50 lies within the sounds, and sample
        // 150 after their end, where silence is due.
        var output = new float[200];
        Audio.MixSamples(output);
        Assert.InRange(output[50], least, most);
        Assert.Equal(0, output[150]);
    }

    [Fact]
    public void A_giant_picture_is_refused_by_its_header()
    {
        // A picture of 30,000 x 30,000 pixels of which only the first bytes exist.
        byte[] giant = [.. Convert.FromHexString("89504E470D0A1A0A0000000D49484452000075300000753008020000009E5C8D14")];
        Assert.Null(Sprite.CreateFromPng(giant));
        // Bytes that are no picture give null as well, not an exception.
        Assert.Null(Sprite.CreateFromPng([1, 2, 3]));
        // The limit is tried from both sides: a width of 4100 is refused although the picture is
        // tiny and complete, and 4096 is accepted.
        using var bitmap = new SkiaSharp.SKBitmap(4100, 1);
        Assert.Null(Sprite.CreateFromPng(bitmap.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100).ToArray()));
        using var good = new SkiaSharp.SKBitmap(4096, 1);
        Assert.NotNull(Sprite.CreateFromPng(good.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100).ToArray()));
    }
}
