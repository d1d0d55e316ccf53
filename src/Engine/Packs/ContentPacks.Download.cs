/*
 * Brings content packs from a download host into use, in stages that are kept in the shared State.
 * UpdateCatalog stores what the host lists as Offered, and Download then fetches the files of
 * offered packs that are neither downloaded nor built in. Both end in ActivateCompletePacks, which
 * copies complete packs to Served, saves the index and only then changes the active files. A label
 * that is not in Offered has nothing to download, so a catalog must be set before Download can
 * fetch anything.
 */
using Newtonsoft.Json;

namespace Engine;

// Downloads packs. If anything fails, the installed packs stay as they were.
public static partial class ContentPacks
{
    private const int MaxParallelDownloads = 4;
    private const float CatalogDownloadTimeoutSeconds = 5,
        MinFileDownloadTimeoutSeconds = 10,
        MinDownloadBytesPerSecond = 20_000;

    /// <summary>Downloads the catalog. Returns true if the host could be reached.</summary>
    public static async Task<bool> UpdateCatalog()
    {
        if (!HasDownloadHost || !Device.IsOnline)
            return false;
        var answer = await Http.Send(
            new HttpRequest($"{State.DownloadHostUrl}/catalog.json") { TimeoutSeconds = CatalogDownloadTimeoutSeconds }
        );
        try
        {
            // Throwing leads a failed request to the same handler as an unreadable catalog. In
            // both cases SetCatalog does not run, so the packs offered earlier remain.
            if (!answer.IsSuccess)
                throw new IOException(answer.Error);
            SetCatalog(ContentPackFile.ParseCatalog(answer.Text));
            return true;
        }
        catch (Exception failure) when (failure is IOException or JsonException)
        {
            Log.Warning($"Packs cannot be downloaded now: {failure.Message}");
            return false;
        }
    }

    public static long GetMissingByteCount(params IEnumerable<string> packLabels) => FindMissingFiles(packLabels).Sum(file => file.Size);

    /// <summary>
    /// True if the pack can be used without a download: a complete version was downloaded or installed with the game, or the host offers no
    /// version that the game can read.
    /// </summary>
    public static bool IsPackReadyToUse(string packLabel)
    {
        // A served version is enough, even if the catalog already offers a newer one.
        if (State.PackIndex.Served.ContainsKey(packLabel))
            return true;
        if (!State.PackIndex.Offered.TryGetValue(packLabel, out var files))
            return true;
        if (files.Exists(State.UnreadableFiles.Contains))
            return true;
        // Only the existence of the built-in files counts, not their hash, so an older version
        // that came with the game is enough.
        return files.TrueForAll(file => File.Exists(GetBuiltInPath(file.Path)));
    }

    /// <summary>Returns true if no file is missing afterwards.</summary>
    /// <param name="packLabels">The packs to download. Those that are complete afterwards are activated, even if others fail.</param>
    /// <param name="onProgress">Receives the downloaded fraction of all bytes, from 0 to 1.</param>
    public static async Task<bool> Download(IReadOnlyCollection<string> packLabels, Action<float>? onProgress = null)
    {
        // Downloads run one after another, because they share the flag for a full disk, which each
        // one resets.
        await Async.WaitUntil(() => !State.IsDownloading);
        State.IsDownloading = true;
        State.IsDiskFull = false;
        try
        {
            var downloadedFiles = await DownloadMissingFiles(packLabels, onProgress);
            // On a full disk, the downloaded files are deleted again, so that the player's save can be written.
            if (State.IsDiskFull)
                downloadedFiles.ForEach(file => DeleteFile(GetDownloadedFileName(file)));
            // This comes after the deletion above, so that a pack is judged by the files that are
            // still on the disk.
            ActivateCompletePacks(packLabels);
            return GetMissingByteCount(packLabels) == 0;
        }
        finally
        {
            State.IsDownloading = false;
        }
    }

    private static async Task<List<ContentPackFile>> DownloadMissingFiles(IReadOnlyCollection<string> packLabels, Action<float>? onProgress)
    {
        var downloadedFiles = new List<ContentPackFile>();
        var remainingFiles = new Queue<ContentPackFile>(FindMissingFiles(packLabels));
        var totalBytes = remainingFiles.Sum(file => file.Size);
        var downloadedBytes = 0L;
        var hasFailed = false;
        // The workers share the queue, the counters and the list without a lock, so their code
        // between two awaits must not run on several threads at once.
        await Task.WhenAll(Enumerable.Range(0, MaxParallelDownloads).Select(_ => DownloadRemainingFiles()));
        return downloadedFiles;

        async Task DownloadRemainingFiles()
        {
            // After a failure, no worker takes another file, but downloads that are already
            // running still finish and are counted.
            while (!hasFailed && remainingFiles.Count > 0)
            {
                var file = remainingFiles.Dequeue();
                var isDownloaded = await DownloadFile(file);
                if (!isDownloaded)
                {
                    hasFailed = true;
                    return;
                }
                downloadedFiles.Add(file);
                downloadedBytes += file.Size;
                // With 3 MB of 4 MB done, this reports 0.75. If no file is missing, the callback
                // is not called.
                onProgress?.Invoke((float)downloadedBytes / totalBytes);
            }
        }
    }

    /// <summary>
    /// Files are stored under their hash, so the same content in two packs or under two paths is
    /// fetched and counted once.
    /// </summary>
    private static IEnumerable<ContentPackFile> FindMissingFiles(IEnumerable<string> packLabels) =>
        packLabels
            .SelectMany(label => State.PackIndex.Offered.GetValueOrDefault(label) ?? [])
            .DistinctBy(file => file.Hash)
            .Where(file => !IsDownloadedOrBuiltIn(file));

    private static async Task<bool> DownloadFile(ContentPackFile file)
    {
        // The time allowed grows with the size: a file of 2,000,000 bytes gets 10 + 100 = 110
        // seconds.
        var timeoutSeconds = MinFileDownloadTimeoutSeconds + file.Size / MinDownloadBytesPerSecond;
        var answer = await Http.Send(new HttpRequest($"{State.DownloadHostUrl}/{file.Hash}") { TimeoutSeconds = timeoutSeconds });
        var error = answer.Error ?? $"status {answer.StatusCode}";
        // The text above matters only if the request failed. After a success, the result of saving
        // replaces it, and null means that the file is stored.
        if (answer.IsSuccess)
            error = await BackgroundJobs.Run(() => SaveFileOrGetError(file, answer.Bytes));
        if (error is not null)
            Log.Warning($"{file.Path} cannot be downloaded: {error}");
        return error is null;
    }

    /// <summary>Returns an error message, or null if the file was saved.</summary>
    private static string? SaveFileOrGetError(ContentPackFile file, byte[] bytes)
    {
        // The check comes before writing, so that wrong or incomplete content is not stored under
        // the name of this hash.
        if (ComputeHash(bytes) != file.Hash)
            return "it is not what the catalog names";
        try
        {
            PlayerDataFiles.WriteBytes(GetDownloadedFileName(file), bytes);
            return null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // The flag is combined and not assigned, so that another kind of error in a parallel
            // download does not clear it.
            State.IsDiskFull |= PlayerDataFiles.IsDiskFullError(failure);
            return failure.Message;
        }
    }

    private static void SetCatalog(Dictionary<string, List<ContentPackFile>> catalog)
    {
        // Refused packs are removed first, so they count as absent when the served packs are
        // filtered below.
        RemoveInvalidPacks(catalog);
        // The first catalog after an update of the game also shows which packs of the previous version are still needed.
        var isFirstCatalogOfVersion = State.PackIndex.Offered.Count == 0;
        if (isFirstCatalogOfVersion)
            State.PackIndex.Served = State.PackIndex.Served.Where(label => catalog.ContainsKey(label.Key)).ToDictionary();
        State.PackIndex.Offered = catalog;
        SaveIndex();
        // A pack whose files are all present already, for example built in, becomes active without
        // a call of Download.
        ActivateCompletePacks(catalog.Keys);
    }

    private static void RemoveInvalidPacks(Dictionary<string, List<ContentPackFile>> catalog)
    {
        foreach (var (label, files) in catalog.ToList())
        {
            // One refused file excludes the whole pack. Parsing accepts a size of 0, so empty
            // files are caught here.
            var refusedFile = files.Find(file => !CanPackContainFile(file.Path) || file.Size == 0);
            if (refusedFile is null)
                continue;
            if (refusedFile.Size == 0)
                Log.Error($"The pack {label} is not used, because {refusedFile.Path} is empty");
            else
                Log.Warning($"The pack {label} is not used, because {refusedFile.Path} is not allowed in a pack");
            catalog.Remove(label);
        }
    }

    /// <summary>Activates packs whose files are all downloaded, unless this would change files that are already in use.</summary>
    private static void ActivateCompletePacks(IEnumerable<string> packLabels)
    {
        // The completeness check must come first, because it also ensures that the label exists in
        // Offered.
        var newLabels = packLabels
            .Where(label => IsNewerPackVersionComplete(label) && ValidateFiles(label, State.PackIndex.Offered[label]))
            .ToList();
        if (newLabels.Count == 0)
            return;
        var isSaved = TryAddCompletePacksToIndex(newLabels);
        if (!isSaved)
            return;
        foreach (var label in newLabels)
        {
            // A pack that has to wait is already in the saved index as served, but its active
            // files stay unchanged for now.
            var mustWaitForNextStart = MustKeepActiveFiles && WouldPackChangeActiveFiles(label);
            if (!mustWaitForNextStart)
                State.ActiveFilesByPackLabel[label] = State.PackIndex.Served[label];
        }
        UpdateDiskPaths();
    }

    private static bool TryAddCompletePacksToIndex(List<string> packLabels)
    {
        var previouslyServed = State.PackIndex.Served;
        // The change is made on a copy, so that the previous dictionary is intact and can be put
        // back if saving fails.
        State.PackIndex.Served = new(previouslyServed);
        foreach (var label in packLabels)
            State.PackIndex.Served[label] = State.PackIndex.Offered[label];
        var isSaved = SaveIndex();
        if (!isSaved)
            State.PackIndex.Served = previouslyServed;
        return isSaved;
    }

    private static bool IsNewerPackVersionComplete(string packLabel)
    {
        if (!State.PackIndex.Offered.TryGetValue(packLabel, out var files))
            return false;
        var servedFiles = State.PackIndex.Served.GetValueOrDefault(packLabel) ?? [];
        // Files are compared by path, size and hash, in order, so a catalog that only reorders
        // them also counts as newer.
        return !files.SequenceEqual(servedFiles) && files.TrueForAll(IsDownloadedOrBuiltIn);
    }

    private static bool WouldPackChangeActiveFiles(string packLabel)
    {
        var activeFiles = State.ActiveFilesByPackLabel.GetValueOrDefault(packLabel) ?? [];
        var newFiles = State.PackIndex.Served[packLabel];
        // A changed file counts as removed, because its old entry with the old hash is missing
        // from the new list. Files that are merely added are examined below.
        if (activeFiles.Except(newFiles).Any())
            return true;
        return newFiles.Except(activeFiles).Any(file => !IsBuiltIn(file) && WouldReplaceExistingFile(file));
    }

    private static bool WouldReplaceExistingFile(ContentPackFile file)
    {
        var activePath = FindDiskPath(file.Path);
        // No active file has this path, but the new one would take the place of a built-in file.
        if (activePath is null)
            return File.Exists(GetBuiltInPath(file.Path));
        // The same path with the same hash leads to the same stored file, so nothing would change.
        return activePath != PlayerDataFiles.GetPath(GetDownloadedFileName(file));
    }

    private static bool IsSecureHost(string host)
    {
        if (!Uri.TryCreate(host, UriKind.Absolute, out var address))
            return false;
        // Plain HTTP is accepted only for the own machine, such as localhost.
        return address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && address.IsLoopback);
    }
}
