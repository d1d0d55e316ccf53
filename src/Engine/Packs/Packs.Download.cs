using Newtonsoft.Json;

namespace Engine;

// Downloads packs. If anything fails, the installed packs stay as they were.
public static partial class Packs
{
    private const int MaxParallelDownloads = 4;
    private const float CatalogTimeoutSeconds = 5,
        FileTimeoutSeconds = 10,
        MinBytesPerSecond = 20_000;

    private static bool _isDownloading,
        _isDiskFull;

    /// <summary>Downloads the catalog. Returns true if the host could be reached.</summary>
    public static async Task<bool> UpdateCatalog()
    {
        if (!HasDownloadHost || !Device.IsOnline)
            return false;
        var answer = await Http.Send(new HttpRequest($"{_host}/catalog.json") { TimeoutSeconds = CatalogTimeoutSeconds });
        try
        {
            if (!answer.IsSuccess)
                throw new IOException(answer.Error);
            SetCatalog(PackFile.ParseCatalog(answer.Text));
            return true;
        }
        catch (Exception failure) when (failure is IOException or JsonException)
        {
            Log.Warning($"Packs cannot be downloaded now: {failure.Message}");
            return false;
        }
    }

    /// <summary>Returns the number of bytes that are missing for the newest version of the labels.</summary>
    public static long GetMissingBytes(params IEnumerable<string> labels) => FindMissingFiles(labels).Sum(file => file.Size);

    /// <summary>
    /// True if nothing needs to be downloaded before the label can be used: a complete version was downloaded or installed with the game,
    /// or the host has no readable version.
    /// </summary>
    public static bool IsAvailable(string label)
    {
        if (_index.Served.ContainsKey(label))
            return true;
        if (!_index.Offered.TryGetValue(label, out var files))
            return true;
        if (files.Exists(UnreadableFiles.Contains))
            return true;
        return files.TrueForAll(file => File.Exists(GetBuiltInPath(file.Path)));
    }

    /// <summary>Downloads missing files. Returns true if no file is missing afterwards.</summary>
    /// <param name="labels">The labels to download. Those that are complete are activated, even if others fail.</param>
    /// <param name="progress">Receives the share of the bytes that have been downloaded.</param>
    public static async Task<bool> Download(IReadOnlyCollection<string> labels, Action<float>? progress = null)
    {
        await Async.WaitUntil(() => !_isDownloading);
        _isDownloading = true;
        _isDiskFull = false;
        try
        {
            var downloadedFiles = new List<PackFile>();
            var remainingFiles = new Queue<PackFile>(FindMissingFiles(labels));
            var totalBytes = remainingFiles.Sum(file => file.Size);
            var downloadedBytes = 0L;
            var hasFailed = false;
            await Task.WhenAll(Enumerable.Range(0, MaxParallelDownloads).Select(_ => DownloadRemainingFiles()));
            // The last free space on the disk is left to the player's save.
            if (_isDiskFull)
                downloadedFiles.ForEach(file => DeleteFile(GetDownloadedFileName(file)));
            ActivateCompleteLabels(labels);
            return GetMissingBytes(labels) == 0;

            async Task DownloadRemainingFiles()
            {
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
                    progress?.Invoke((float)downloadedBytes / totalBytes);
                }
            }
        }
        finally
        {
            _isDownloading = false;
        }
    }

    private static IEnumerable<PackFile> FindMissingFiles(IEnumerable<string> labels) =>
        labels
            .SelectMany(label => _index.Offered.GetValueOrDefault(label) ?? [])
            .DistinctBy(file => file.Hash)
            .Where(file => !IsDownloadedOrBuiltIn(file));

    private static async Task<bool> DownloadFile(PackFile file)
    {
        var timeoutSeconds = FileTimeoutSeconds + file.Size / MinBytesPerSecond;
        var answer = await Http.Send(new HttpRequest($"{_host}/{file.Hash}") { TimeoutSeconds = timeoutSeconds });
        var error = answer.Error ?? $"status {answer.StatusCode}";
        if (answer.IsSuccess)
            error = await BackgroundJobs.Run(() => SaveFileOrGetError(file, answer.Bytes));
        if (error is not null)
            Log.Warning($"{file.Path} cannot be downloaded: {error}");
        return error is null;
    }

    /// <summary>Returns an error message, or null if the file was saved.</summary>
    private static string? SaveFileOrGetError(PackFile file, byte[] bytes)
    {
        if (GetHash(bytes) != file.Hash)
            return "it is not what the catalog names";
        try
        {
            DataFiles.WriteBytes(GetDownloadedFileName(file), bytes);
            return null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            _isDiskFull = true;
            return failure.Message;
        }
    }

    private static void SetCatalog(Dictionary<string, List<PackFile>> catalog)
    {
        foreach (var (label, files) in catalog.ToList())
        {
            var refusedFile = files.Find(file => !CanContain(file.Path) || file.Size == 0);
            if (refusedFile is null)
                continue;
            var reason = refusedFile.Size == 0 ? "is empty" : "is not allowed in a pack";
            Log.Warning($"The pack {label} is not used: {refusedFile.Path} {reason}");
            catalog.Remove(label);
        }
        // After an update of the game, its first catalog also shows which packs of the previous version are still needed.
        var isFirstCatalogOfVersion = _index.Offered.Count == 0;
        if (isFirstCatalogOfVersion)
            _index.Served = _index.Served.Where(label => catalog.ContainsKey(label.Key)).ToDictionary();
        _index.Offered = catalog;
        SaveIndex();
        ActivateCompleteLabels(catalog.Keys);
    }

    /// <summary>Activates labels whose files are all downloaded, unless this would change files that are already in use.</summary>
    private static void ActivateCompleteLabels(IEnumerable<string> labels)
    {
        var newLabels = new List<string>();
        foreach (var label in labels.Where(HasNewCompleteFiles))
        {
            var isReadable = ValidateFiles(label, _index.Offered[label]);
            if (isReadable)
                newLabels.Add(label);
        }
        if (newLabels.Count == 0)
            return;

        var previouslyServed = _index.Served;
        _index.Served = new(previouslyServed);
        foreach (var label in newLabels)
            _index.Served[label] = _index.Offered[label];
        var isSaved = SaveIndex();
        if (!isSaved)
        {
            _index.Served = previouslyServed;
            return;
        }

        foreach (var label in newLabels)
        {
            var mustWaitForNextStart = AreActiveFilesFrozen && ChangesActiveFiles(label);
            if (!mustWaitForNextStart)
                _activeFilesByLabel[label] = _index.Served[label];
        }
        UpdateActivePaths();
    }

    private static bool HasNewCompleteFiles(string label)
    {
        if (!_index.Offered.TryGetValue(label, out var files))
            return false;
        var servedFiles = _index.Served.GetValueOrDefault(label) ?? [];
        return !files.SequenceEqual(servedFiles) && files.TrueForAll(IsDownloadedOrBuiltIn);
    }

    private static bool ChangesActiveFiles(string label)
    {
        var activeFiles = _activeFilesByLabel.GetValueOrDefault(label) ?? [];
        var newFiles = _index.Served[label];
        if (activeFiles.Except(newFiles).Any())
            return true;
        return newFiles.Except(activeFiles).Any(file => !IsBuiltIn(file) && ReplacesOtherFile(file));
    }

    private static bool ReplacesOtherFile(PackFile file)
    {
        var activePath = FindActivePath(file.Path);
        if (activePath is null)
            return File.Exists(GetBuiltInPath(file.Path));
        return activePath != DataFiles.GetPath(GetDownloadedFileName(file));
    }
}
