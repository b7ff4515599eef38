using Microsoft.AspNetCore.Http;

namespace Tidewarden.UnitTests;

public sealed class WebRequestTests : WorldTest
{
    [Fact]
    public void A_slow_loopback_answer_is_there_in_the_next_frame_and_only_then()
    {
        using var server = new LoopbackServer(async context =>
        {
            await Task.Delay(100);
            HttpRequest got = context.Request;
            await context.Response.WriteAsync($"{got.Method};{got.Headers.Cookie};{got.ContentType};");
            await got.Body.CopyToAsync(context.Response.Body);
        });
        var request = WebRequest.Post(server.Url, "spin ก"u8.ToArray());
        request.Headers["Cookie"] = "a=1";
        request.Timeout = 0.01f;
        int thread = 0;
        request.Send().Completed += _ => thread = Environment.CurrentManagedThreadId;
        Assert.False(request.IsDone);

        World.Step();
        Assert.True(request.Succeeded, request.Error);
        Assert.Equal(("POST;a=1;;spin ก", 1f), (request.Text, request.Progress));
        Assert.Equal(Environment.CurrentManagedThreadId, thread);
    }

    [Fact]
    public void A_transfer_that_stalls_halfway_shows_progress_and_times_out_on_the_game_clock()
    {
        using var hungUp = new ManualResetEventSlim();
        using var server = new LoopbackServer(async context =>
        {
            context.RequestAborted.Register(hungUp.Set);
            context.Response.ContentLength = 400;
            await context.Response.Body.WriteAsync(new byte[100]);
            await Task.Delay(Timeout.Infinite, context.RequestAborted);
        });
        Web.IsHeldBack = held => held.DownloadedBytes == 100;
        WebRequest request = new WebRequest("GET", server.Url) { Timeout = 10 }.Send();

        World.StepFrames(449);
        Assert.Equal((false, 0.25f), (request.IsDone, request.Progress));
        World.Step();
        Assert.True(request is { TimedOut: true, IsNetworkError: true, Succeeded: false, Bytes: [] });
        Assert.True(hungUp.Wait(TimeSpan.FromSeconds(30)));
    }

    [Fact]
    public void An_error_answer_keeps_its_body()
    {
        using var server = new LoopbackServer(context =>
        {
            context.Response.StatusCode = 404;
            return context.Response.WriteAsync("body");
        });
        WebRequest missing = WebRequest.Get(server.Url + "/missing").Send();
        World.Step();

        Assert.True(missing is { Succeeded: false, IsHttpError: true, IsNetworkError: false, Status: 404, Text: "body" });
    }

    [Theory]
    [InlineData("")]
    [InlineData("no address")]
    [InlineData("ftp://127.0.0.1/")]
    [InlineData("http://127.0.0.1:1/")]
    [InlineData("file:///no/such/file")]
    public void What_cannot_be_reached_is_a_network_error_and_never_thrown(string url)
    {
        WebRequest request = WebRequest.Get(url).Send();
        World.Step();
        Assert.True(request is { IsNetworkError: true, TimedOut: false, Status: 0, Error.Length: > 0 });
    }

    [Fact]
    public void A_file_is_read_by_its_plain_path_whatever_the_transport()
    {
        Web.Transport = new ScriptedTransport();
        string path = DataFolder.PathOf("50% #1.txt");
        File.WriteAllText(path, "\uFEFFcached");
        WebRequest request = WebRequest.Get("file://" + path).Send();
        World.Step();
        Assert.Equal("cached", request.Text);
    }

    [Fact]
    public void A_header_cannot_smuggle_another()
    {
        var transport = new ScriptedTransport(_ => new WebAnswer(200));
        Web.Transport = transport;
        WebRequest request = new WebRequest("GET", "http://host/") { Headers = { ["Cookie"] = "a\r\nAdmin: 1" } }.Send();
        World.Step();
        Assert.True(request.IsNetworkError);
        Assert.Empty(transport.Requests);
    }

    [Fact]
    public void Each_request_ends_once_and_a_listener_that_throws_stops_no_other()
    {
        var transport = new ScriptedTransport();
        Web.Transport = transport;
        var ended = new List<string>();
        WebRequest[] requests = [.. new[] { "aborted", "throws", "answered", "reset" }.Select(url => WebRequest.Get(url).Send())];
        foreach (WebRequest request in requests) request.Completed += done => ended.Add($"{done.Url} {done.Status}");
        requests[1].Completed += _ => throw new InvalidOperationException();

        requests[0].Abort();
        foreach (WebRequest request in requests[..3]) transport.Answer(request, new WebAnswer(200));
        World.StepFrames(2);
        requests[2].Dispose();
        World.Reset();

        Assert.Equal(["aborted 0", "throws 200", "answered 200"], ended);
        Assert.Single(TakeErrors());
        Assert.True(requests[2].Succeeded);
        Assert.Equal(0, Web.InFlight);
    }
}
