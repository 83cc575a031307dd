/*
 * Keeps DS_InternetConnection up to date while the state runs. OnUpdate compares the device's
 * reachability with the stored flag and calls GoOnline or GoOffline only when they differ.
 * GoOnline starts PingCheck, which tests the addresses one by one, stores the joint result and
 * waits before the next pass; GoOffline stops it. OnGetData must run before OnEnter, since it sets
 * _connection.
 */
using System.Net.Http;

namespace Norvane;

/// <summary>Monitors the network connection, and regularly tests whether the addresses from the content respond.</summary>
public class State_InternetConnectionCheck : MonoStateComponent
{
    /// <summary>Created when there is an address to test, because it loads megabytes of network code.</summary>
    static HttpClient Client => field ??= new() { Timeout = TimeSpan.FromSeconds(10) };

    [Authored, Resolved] DSGetter<DS_InternetConnection> _internetConnection = DSGetter<DS_InternetConnection>.SingleGlobal();
    [Authored] bool _simulateNoInternet;
    /// <summary>If empty, the connection counts as working.</summary>
    public List<string> Urls = [];
    readonly Wait _shortWait = Wait.RealSeconds(15), _longWait = Wait.RealSeconds(60);
    DS_InternetConnection _connection = null!;
    Routine? _pingRoutine;

    bool IsOnline => !_simulateNoInternet && Device.IsReachable;

    protected override void OnGetData()
    {
        base.OnGetData();
        _connection = _internetConnection.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // Called directly, because the stored flag starts as true: on a device that is online,
        // OnUpdate would see no difference and PingCheck would not start.
        if (IsOnline) GoOnline();
        else GoOffline();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (IsOnline == _connection.HasInternetConnection) return;
        if (IsOnline) GoOnline();
        else GoOffline();
    }

    void GoOffline()
    {
        this.StopRoutineIfNotNull(ref _pingRoutine);
        _connection.TryingToReachAdServices = false;
        _connection.HasInternetConnection = false;
        _connection.CanReachAdServices = false;
    }

    void GoOnline()
    {
        _connection.TryingToReachAdServices = true;
        _connection.HasInternetConnection = true;
        _connection.CanReachAdServices = false;
        this.StartCleanRoutine(PingCheck(), ref _pingRoutine);
    }

    IEnumerator PingCheck()
    {
        yield return null;
        while (true)
        {
            _connection.TryingToReachAdServices = true;
            var allAnswer = true;
            foreach (var url in Urls)
            {
                var answer = Answers(url);
                yield return answer;
                // Overwriting is enough, because the loop ends at the first failure: after true
                // and then false, a third address is not requested.
                allAnswer = answer.Result;
                if (!allAnswer) break;
                yield return null;
            }
            _connection.TryingToReachAdServices = false;
            _connection.CanReachAdServices = allAnswer;
            _connection.onAdServiceConnectionTestEnded.InvokeSafe();
            // With a single address that times out after 10 seconds, passes start about 25 seconds
            // apart; after a success the pause is 60 seconds.
            yield return allAnswer ? _longWait : _shortWait;
        }
    }

    static async Task<bool> Answers(string url)
    {
        // A timeout arrives as OperationCanceledException and a relative address as
        // InvalidOperationException; both count as no answer instead of ending PingCheck.
        try
        {
            using var request = new HttpRequestMessage(HttpMethod.Head, url);
            using var response = await Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead);
            return response.IsSuccessStatusCode;
        }
        catch (Exception error)
            when (error is HttpRequestException or OperationCanceledException or InvalidOperationException or UriFormatException)
        {
            return false;
        }
    }
}
